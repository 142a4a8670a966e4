/*
 * Passes the component classes to Register in three calls: engine widgets, then the app with its
 * UI helpers, then the components that deal with layout and language. A new component class has to
 * join one of these lists before templates can name it.
 */
#include "framework/Components.h"

#include "engine/templates/Template.h"
#include "engine/ui/List.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "framework/App.h"
#include "framework/adaptation/AdaptComp.h"
#include "framework/adaptation/AlignToTop.h"
#include "framework/adaptation/LandscapePlace.h"
#include "framework/adaptation/ReferenceResolution.h"
#include "framework/adaptation/ReverseRoot.h"
#include "framework/adaptation/SafeAreaSizer.h"
#include "framework/adaptation/SpriteAdapter.h"
#include "framework/language/Localize.h"
#include "framework/ui/PageList.h"
#include "framework/ui/UIAnimationBase.h"
#include "framework/ui/UIButtonClickScaleEffect.h"
#include "framework/utility/FPS.h"

void game::RegisterFramework()
{
    Register<List, Scroll, TextField, Toggle>();
    Register<App, FPS, PageList, UIAnimationBase, UIButtonClickScaleEffect, UIButtonClickScaleInnerEffect>();
    // KeepReverse has no code, yet it is listed: templates place it as a marker, which ReverseRoot
    // looks up by type.
    Register<AdaptComp, AlignToTop, KeepReverse, KeepReverseWhenAdded, LandscapePlace, Localize,
             ReferenceResolution, ReverseRoot, SafeAreaSizer, SpriteAdapter>();
}

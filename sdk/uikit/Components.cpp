/*
 * Makes the UI kit's component classes known to the engine in one call. RegisterUIKit first
 * touches the theme and then passes the classes, as plain type lists, to engine::Register.
 */
#include "sdk/uikit/Components.h"

#include "engine/templates/Template.h"
#include "sdk/uikit/Binding.h"
#include "sdk/uikit/dialogs/DialogView.h"
#include "sdk/uikit/dialogs/KivoUIRoot.h"
#include "sdk/uikit/layout/Flexible.h"
#include "sdk/uikit/measures/DesignAdapter.h"
#include "sdk/uikit/measures/DesignSpec.h"
#include "sdk/uikit/rating/RatingController.h"
#include "sdk/uikit/rating/UIRatingStars.h"
#include "sdk/uikit/settings/ItemTouchFeedback.h"
#include "sdk/uikit/settings/SettingPage.h"
#include "sdk/uikit/widgets/AutoSizeText.h"
#include "sdk/uikit/widgets/ButtonScaleEffect.h"
#include "sdk/uikit/widgets/DragManipulator.h"
#include "sdk/uikit/widgets/KivoButton.h"
#include "sdk/uikit/widgets/KivoText.h"
#include "sdk/uikit/widgets/NavigationBar.h"

void sdk::RegisterUIKit()
{
    // The result is dropped, as the call matters for its side effect.
    KivoTheme::Instance();
    // FlexibleLine and ULine are absent, as their protected constructors need a layout kind; their
    // row and column classes stand in for them.
    engine::Register<FlexChild, FlexibleColumn, FlexibleRow, Frame, UColumn, UIContentSizeFitter, UISpacer,
                     URow>();
    engine::Register<AppBar, AutoSizeText, ButtonScaleEffect, FontFamilyAdapter, KivoButton, KivoText,
                     KivoUIBase, NavigationBar>();
    engine::Register<DesignAdapter, DesignSpec, DialogView, DragManipulator, ItemTouchFeedback, KivoUIRoot,
                     RatingController, SettingPage, UIRatingStars, UIToolkitViewBinder>();
}

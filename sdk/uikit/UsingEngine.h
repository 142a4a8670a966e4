#pragma once

#include "engine/tasks/Future.h"
#include "engine/tasks/Value.h"
#include "engine/tree/Component.h"
#include "framework/ui/UIButton.h"

// Names that the UI kit takes from the engine, and AddButtonListener, which all buttons of the app use.
namespace sdk
{

using engine::Color;
using engine::Component;
using engine::Future;
using engine::Node;
using engine::Rect;
using engine::Ref;
using engine::Signal;
using engine::Task;
using engine::Value;
using engine::Vec2;
using game::Utility::BtnEffectType;
using game::Utility::UIButton::AddButtonListener;

} // namespace sdk

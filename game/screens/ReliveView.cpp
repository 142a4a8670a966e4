/*
 * Asks a yes or no question: one button answers true, the close button false, and both close the
 * popup.
 */
#include "game/screens/ReliveView.h"

#include "framework/App.h"
#include "framework/ui/UIButton.h"
#include "framework/ui/UIKit.h"

namespace game
{

void ReliveView::OnEnter()
{
    for (auto [button, relive] : {std::pair{"btn_UseHammerCount", true}, {"btn_Close", false}})
        Utility::UIButton::AddButtonListener(Child(button), this, [this, relive] {
            // Copies the callback out of `args`, so that it doesn't depend on the view while that
            // is closing.
            App::UI->Close<ReliveView>([callback = args.callback, relive] { callback(relive); });
        });
}

} // namespace game

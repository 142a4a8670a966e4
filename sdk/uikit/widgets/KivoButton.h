#pragma once

#include "sdk/uikit/theme/KivoTheme.h"

namespace sdk
{

// What a button says and shows. Texts can be keys, pictures are paths; what is left empty isn't there.
struct KivoButtonProps
{
    std::string actionKey;    // what it does
    std::string leadingPath;  // the picture before it
    std::string infoKey;      // what it takes, or gives
    std::string trailingPath; // and the picture before that
    std::string summaryKey;   // a second, smaller line
    std::string styleCode;    // empty: "Default:Primary"
};

class KivoButton : public KivoUIBase
{
public:
    static Ref<KivoButton> Create(Ref<Node> parent, const KivoButtonProps& props);

    void Init(const KivoButtonProps& props);

private:
    void OnResize() override { ShareRoom(); }
    void ShareRoom();

    const Ref<Node> _parts = Child("parts"), _action = Child("txt_action"), _info = Child("txt_info");
};

} // namespace sdk

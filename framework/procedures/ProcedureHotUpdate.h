#pragma once

#include "framework/App.h"

namespace game
{

// Downloads the latest version of a package from the content server, then enters ProcedureGame. The package
// must be initialized, see ResKit::InitHostPackage. If this fails, the error is logged and the program stays
// in this state.
class ProcedureHotUpdate : public FsmState<App>
{
public:
    struct Args
    {
        std::string packageName;
    } args;

private:
    void OnEnter() override;
    Task Update();
};

} // namespace game

#pragma once

#include "framework/App.h"

namespace game
{

// Brings a package with a content server up to date, and goes on to ProcedureGame. The package has to be
// initialised. When something fails, the log says so, and the program stays here.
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

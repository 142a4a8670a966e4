#pragma once

#include "engine/tree/Scene.h"
#include "engine/tree/Service.h"
#include "framework/core/UsingEngine.h"
#include <any>
#include <map>
#include <typeindex>

namespace game
{

template <class Owner> class Fsm;

// Base class of the states of an Fsm. A state that takes parameters declares its own `Args args`, which
// ChangeState sets before OnEnter.
template <class Owner> class FsmState : public Service
{
public:
    struct Args
    {
    } args;

    Fsm<Owner>* CurrFsm = nullptr;

    virtual void OnEnter() {}
    virtual void OnUpdate() {}
    virtual void OnLeave() {}
    virtual void OnDestroy() {}
};

// A finite state machine whose states are classes. A state object is created when it is first entered, and
// reused from then on.
template <class Owner> class Fsm
{
public:
    explicit Fsm(Owner& owner) : owner(owner) {}

    Owner& owner;

    // Calls OnLeave of the current state, then OnEnter of the new one, which may itself change the state. If
    // `State` is already current, neither is called and `args` is ignored.
    template <class State> void ChangeState(typename State::Args args = {})
    {
        if (_current)
            _previous = TypeOf(*_current);
        if (GetCurrState() == typeid(State))
            return;
        Leave();
        State& next = GetOrCreateState<State>(); // after OnLeave, which may have called Destroy
        _current = &next;
        next.args = std::move(args);
        _current->OnEnter();
    }

    // Leaves the current state, so that ChangeState can enter any state, even the same one again. States that
    // its OnLeave enters are left, too.
    void Leave()
    {
        while (_current)
            std::exchange(_current, nullptr)->OnLeave();
    }

    void Update()
    {
        if (_current)
            _current->OnUpdate();
    }

    // Returns nullptr if the state was never entered.
    template <class State> State* GetState() const
    {
        for (const auto& state : _states)
            if (TypeOf(*state) == typeid(State))
                return static_cast<State*>(state.get());
        return nullptr;
    }

    // typeid(void) if there is none. The previous state is the one that was current when ChangeState was
    // last called, even if that changed nothing.
    std::type_index GetCurrState() const { return _current ? TypeOf(*_current) : typeid(void); }
    std::type_index GetPrevStateType() const { return _previous; }

    // Key-value data shared by the states. All kinds of text are stored as std::string. GetData returns a
    // default-constructed Value for an unknown key, and throws std::bad_any_cast if it holds another type.
    template <class Value> void SetData(const std::string& key, Value value)
    {
        if constexpr (std::convertible_to<Value, std::string_view>)
            _data[key] = std::string(std::move(value));
        else
            _data[key] = std::move(value);
    }
    template <class Value> Value GetData(const std::string& key) const
    {
        auto found = _data.find(key);
        return found == _data.end() ? Value{} : std::any_cast<Value>(found->second);
    }

    // Leaves the current state and deletes all states and data. The machine can be used again.
    void Destroy()
    {
        Leave();
        std::vector<std::shared_ptr<FsmState<Owner>>> states = std::exchange(_states, {});
        for (const auto& state : states)
            state->OnDestroy();
        _data.clear();
        Scene::After(0, [states] {}); // deletes the states later: one of them may be the caller
    }

private:
    static std::type_index TypeOf(const FsmState<Owner>& state) { return typeid(state); }

    template <class State> State& GetOrCreateState()
    {
        if (State* state = GetState<State>())
            return *state;
        auto state = std::make_shared<State>();
        state->CurrFsm = this;
        _states.push_back(state);
        return *state;
    }

    std::vector<std::shared_ptr<FsmState<Owner>>> _states; // in order of creation
    FsmState<Owner>* _current = nullptr;
    std::type_index _previous = typeid(void);
    std::map<std::string, std::any> _data;
};

} // namespace game

#pragma once

#include "engine/core/Scene.h"
#include "engine/core/Service.h"
#include "framework/core/Names.h"
#include <any>
#include <map>
#include <typeindex>

namespace game
{

template <class Owner> class Fsm;

// A state of a machine. A state that wants to know something has its own Args.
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

// A machine whose states are classes. Each state is made when it is first entered, and kept.
template <class Owner> class Fsm
{
public:
    explicit Fsm(Owner& owner) : owner(owner) {}

    Owner& owner;

    // Entering the state that is current changes nothing. A state may change on from within its OnEnter.
    template <class State> void ChangeState(typename State::Args args = {})
    {
        if (_current)
            _previous = TypeOf(*_current);
        if (GetCurrState() == typeid(State))
            return;
        if (_current)
            std::exchange(_current, nullptr)->OnLeave();
        State& next = StateOf<State>(); // only now: OnLeave may have destroyed all states
        _current = &next;
        next.args = std::move(args);
        _current->OnEnter();
    }

    void Update()
    {
        if (_current)
            _current->OnUpdate();
    }

    // None before it was entered for the first time.
    template <class State> State* GetState() const
    {
        for (const auto& state : _states)
            if (TypeOf(*state) == typeid(State))
                return static_cast<State*>(state.get());
        return nullptr;
    }

    // typeid(void) when there is none.
    std::type_index GetCurrState() const { return _current ? TypeOf(*_current) : typeid(void); }
    std::type_index GetPrevStateType() const { return _previous; }

    // Named values. One that was never set reads as 0, false, empty.
    template <class Value> void SetData(const std::string& key, Value value)
    {
        _data[key] = std::move(value);
    }
    template <class Value> Value GetData(const std::string& key) const
    {
        auto found = _data.find(key);
        return found == _data.end() ? Value{} : std::any_cast<Value>(found->second);
    }

    // Leaves and forgets all states and values. The machine can be used again.
    void Destroy()
    {
        if (_current)
            std::exchange(_current, nullptr)->OnLeave();
        std::vector<std::shared_ptr<FsmState<Owner>>> states = std::exchange(_states, {});
        for (const auto& state : states)
            state->OnDestroy();
        _data.clear();
        Scene::After(0, [states] {}); // the call may come from one of them
    }

private:
    static std::type_index TypeOf(const FsmState<Owner>& state) { return typeid(state); }

    template <class State> State& StateOf()
    {
        if (State* state = GetState<State>())
            return *state;
        auto state = std::make_shared<State>();
        state->CurrFsm = this;
        _states.push_back(state);
        return *state;
    }

    std::vector<std::shared_ptr<FsmState<Owner>>> _states; // in the order in which they were made
    FsmState<Owner>* _current = nullptr;
    std::type_index _previous = typeid(void);
    std::map<std::string, std::any> _data;
};

} // namespace game

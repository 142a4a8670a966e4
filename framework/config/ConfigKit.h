#pragma once

#include "engine/core/Later.h"
#include "engine/core/Service.h"
#include "framework/core/LogKit.h"
#include "framework/core/Names.h"
#include <map>
#include <memory>
#include <typeindex>

namespace game
{

struct TableItemBase // a row
{
    virtual ~TableItemBase() = default;
};

// Derive from it to read a table of your own.
class TableBase
{
public:
    virtual ~TableBase() = default;
    virtual void Deserialize(const std::string& jsonData) = 0; // fills _dataDic

    std::string name; // of its type, for the log

    const std::map<int, std::unique_ptr<TableItemBase>>& GetDataDic() const { return _dataDic; }

    // None when there is no such row, or when it is no T.
    template <class T> const T* GetItem(int id) const { return dynamic_cast<const T*>(Find(id)); }

protected:
    std::map<int, std::unique_ptr<TableItemBase>> _dataDic; // by id

private:
    const TableItemBase* Find(int id) const;
};

// Tables with settings of the game, from a package of their own. First LoadPackage, then LoadConfig for each
// table.
class ConfigKit : public Service
{
public:
    static constexpr const char* PackageName = "ConfigPackage";

    // Gets the package ready, from the content server if need be. Throws after failCallback. Any callback may
    // be missing; a package that is simulated calls none.
    Task LoadPackage(std::string packageName, std::string generation,
                     std::function<void()> successCallback = {}, std::function<void()> failCallback = {},
                     std::function<void(float)> progressCallback = {});
    bool IsInitialized() const { return _isInitialized; } // a download has succeeded

    // Reads a table, which takes the place of the last one of that type. Throws when there is no such asset.
    template <std::derived_from<TableBase> T> Task LoadConfig(std::string path)
    {
        const std::string text = co_await LoadText(path);
        auto table = std::make_unique<T>();
        table->name = detail::ClassName<T>();
        table->Deserialize(text);
        _tableDic[typeid(T)] = std::move(table);
    }

    // None, and an error in the log, for what was not loaded.
    template <std::derived_from<TableBase> T> const T* GetTable() const
    {
        if (auto found = _tableDic.find(typeid(T)); found != _tableDic.end())
            return static_cast<const T*>(found->second.get());
        LogKit::E("不存在配置：" + std::string(detail::ClassName<T>()));
        return nullptr;
    }
    template <std::derived_from<TableBase> Table, class Row> const Row* GetTableItem(int id) const
    {
        const Table* table = GetTable<Table>();
        return table ? table->template GetItem<Row>(id) : nullptr;
    }

    void Destroy() { _tableDic.clear(); }

private:
    Later<std::string> LoadText(std::string path);

    std::map<std::type_index, std::unique_ptr<TableBase>> _tableDic;
    bool _isInitialized = false;
};

} // namespace game

#pragma once

#include "engine/tasks/Future.h"
#include "engine/tree/Service.h"
#include "framework/core/LogKit.h"
#include "framework/core/UsingEngine.h"
#include <map>
#include <memory>
#include <typeindex>

namespace game
{

// Base class of the rows of a table.
struct TableItemBase
{
    virtual ~TableItemBase() = default;
};

// Base class of config tables. A derived class parses the JSON of its table.
class TableBase
{
public:
    virtual ~TableBase() = default;
    virtual void Deserialize(const std::string& jsonData) = 0; // fills _dataDic

    std::string name; // class name, for log messages

    const std::map<int, std::unique_ptr<TableItemBase>>& GetDataDic() const { return _dataDic; }

    // Returns nullptr if there is no row with this id, or if the row is not a T.
    template <class T> const T* GetItem(int id) const { return dynamic_cast<const T*>(Find(id)); }

protected:
    std::map<int, std::unique_ptr<TableItemBase>> _dataDic; // rows by id

private:
    const TableItemBase* Find(int id) const;
};

// Loads the game's config tables, which have an asset package of their own. Call LoadPackage(PackageName, ..)
// first, then LoadConfig for each table.
class ConfigKit : public Service
{
public:
    static constexpr const char* PackageName = "ConfigPackage";

    // Initializes the package and downloads it from the content server if needed. On failure, failCallback
    // is called and the task throws. Callbacks may be empty, and must capture objects as Refs, never `this`;
    // with PlayMode::Simulation none is called.
    Task LoadPackage(std::string packageName, std::string generation,
                     std::function<void()> successCallback = {}, std::function<void()> failCallback = {},
                     std::function<void(float)> progressCallback = {});
    bool IsInitialized() const { return _isInitialized; } // stays false with PlayMode::Simulation

    // Loads a table, replacing the previous one of this type. Throws if the asset is missing.
    template <std::derived_from<TableBase> T> Task LoadConfig(std::string path)
    {
        const std::string text = co_await LoadText(path);
        auto table = std::make_unique<T>();
        table->name = ClassName<T>();
        table->Deserialize(text);
        _tableDic[typeid(T)] = std::move(table);
    }

    // Return nullptr and log an error if the table is not loaded or has no such row.
    template <std::derived_from<TableBase> T> const T* GetTable() const
    {
        if (auto found = _tableDic.find(typeid(T)); found != _tableDic.end())
            return static_cast<const T*>(found->second.get());
        LogKit::E("不存在配置：" + std::string(ClassName<T>()));
        return nullptr;
    }
    template <std::derived_from<TableBase> Table, class Row> const Row* GetTableItem(int id) const
    {
        const Table* table = GetTable<Table>();
        return table ? table->template GetItem<Row>(id) : nullptr;
    }

    void Destroy() { _tableDic.clear(); }

private:
    Future<std::string> LoadText(std::string path);

    std::map<std::type_index, std::unique_ptr<TableBase>> _tableDic;
    bool _isInitialized = false;
};

} // namespace game

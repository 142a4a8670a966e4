#pragma once

#include "engine/core/Later.h"
#include "engine/core/Service.h"
#include "sdk/core/storage/SqlBuilder.h"

namespace sdk
{

struct QueryResult
{
    std::vector<std::string> Columns;
    std::vector<KivoList> Rows;

    const KivoValue& At(size_t row, std::string_view column) const; // null when there is no such column
};

// What makes a database of an empty file, and of that of an older version.
struct DatabaseSchema
{
    int Version = 1;
    std::vector<SqlStatement> Tables;
    std::vector<std::vector<SqlStatement>> Migrations = {}; // the first leads from version 1 to 2
};

// "DatabaseException(19) sql '..' args ..", where texts among the arguments are masked: they can be tokens.
struct DatabaseException : std::runtime_error
{
    DatabaseException(int code, const std::string& sql, const KivoValue& arguments,
                      const std::string& problem);

    int Code = 0;               // SQLite's own, or 0
    bool IsFileDamaged() const; // it is no database, or no whole one
};

// A database of the phone, which does the work: each call goes over the channel ("sqlite.invoke"), and they
// are done in the order in which they were made. `AppDatabase` and `SqliteBatch` are part of it. All of these
// throw a DatabaseException for what goes wrong.
class SqliteDatabase : public engine::Service
{
public:
    // Made or migrated as a whole, or not at all. One of a later version is only read: what it holds
    // belongs to a later version of the app, which may come back.
    static engine::Later<std::shared_ptr<SqliteDatabase>> Open(std::string path, DatabaseSchema schema);

    // Renames the files of a closed database, so that nothing is lost when another one takes its place. Gives
    // its new path.
    static std::string SetAside(const std::string& path);

    engine::Later<QueryResult> Query(SqlStatement statement);
    engine::Later<std::int64_t> Insert(SqlStatement statement); // the row's id
    engine::Later<std::int64_t> Update(SqlStatement statement); // how many rows; for Delete, too
    engine::Task Execute(SqlStatement statement);

    // All of them or none, in one call. There is no other transaction, so none can be left open.
    engine::Task Batch(std::vector<SqlStatement> statements);

    engine::Task Close();

    bool IsOfLaterVersion() const { return _isOfLaterVersion; }

private:
    engine::Later<KivoValue> Invoke(std::string method, KivoMap arguments);
    engine::Task Prepare(DatabaseSchema schema);
    engine::Task RollBack(); // whatever is open

    KivoValue _id; // null while it isn't open
    bool _isOfLaterVersion = false;
};

} // namespace sdk

#pragma once

#include "engine/tasks/Future.h"
#include "engine/tree/Service.h"
#include "sdk/core/storage/SqlBuilder.h"
#include <functional>

namespace sdk
{

struct QueryResult
{
    std::vector<std::string> Columns;
    std::vector<KivoList> Rows;

    const KivoValue& At(size_t row, std::string_view column) const; // null if there is no such column
};

// Statements that create the tables of a new database, and that migrate an older version.
struct DatabaseSchema
{
    int Version = 1;
    std::vector<SqlStatement> Tables;
    std::vector<std::vector<SqlStatement>> Migrations = {}; // [0] migrates from version 1 to 2
};

// what() is "DatabaseException(19) sql '..' args ..: problem". Texts in args are masked (may be tokens).
struct DatabaseException : std::runtime_error
{
    DatabaseException(int code, const std::string& sql, const KivoValue& arguments,
                      const std::string& problem);

    static constexpr int Corrupt = 11, NoDatabase = 26; // result codes of SQLite

    int Code = 0; // result code of SQLite, or 0
    bool IsFileDamaged() const { return (Code & 0xFF) == Corrupt || (Code & 0xFF) == NoDatabase; }
};

// A SQLite database that the native side opens. Each call is a request over the KivoChannel
// ("sqlite.invoke"), and requests are executed in order. A call that fails throws DatabaseException.
class SqliteDatabase : public engine::Service
{
public:
    // Creates or migrates the database in one transaction. A database with a later schema version is opened
    // read-only, since its data belongs to a later version of the app, which may be installed again. `path`
    // should begin with Device::dataFolder.
    static engine::Future<std::shared_ptr<SqliteDatabase>> Open(std::string path, DatabaseSchema schema);
    static engine::Future<std::shared_ptr<SqliteDatabase>> OpenReadOnly(std::string path);

    // For a database that isn't open.
    static bool DatabaseExists(const std::string& path);
    static void DeleteDatabase(const std::string& path);
    static void Move(const std::string& from, const std::string& to);
    static std::string MoveToBackup(const std::string& path); // returns the new path

    engine::Future<QueryResult> Query(SqlStatement statement);
    engine::Future<std::int64_t> Insert(SqlStatement statement); // returns the row id
    engine::Future<std::int64_t> Update(SqlStatement statement); // returns the row count; also for Delete
    engine::Task Execute(SqlStatement statement);

    // Runs all statements in one transaction.
    engine::Task Batch(std::vector<SqlStatement> statements);

    // Runs `action` in a transaction. All is rolled back if it throws, or if it or the returned task is
    // stopped. It must only use the database that it gets: other calls wait until the transaction has ended.
    engine::Task Transaction(std::function<engine::Task(SqliteDatabase&)> action);

    engine::Task Close(); // never fails

    bool IsReadOnly() const { return _isReadOnly; }

private:
    engine::Future<KivoValue> Invoke(std::string method, KivoMap arguments);
    static engine::Future<std::shared_ptr<SqliteDatabase>> Connect(std::string path, bool isReadOnly);
    engine::Task Prepare(DatabaseSchema schema);
    engine::Task RollBack(); // the open transaction, if there is one
    // Static, so that it runs to its end even if the database is destroyed with an open transaction.
    static engine::Task RollBackAndEnd(std::shared_ptr<SqliteDatabase> inside, engine::Future<bool> ended);

    KivoValue _id; // id on the native side; null while the database is closed
    bool _isReadOnly = false;
    engine::Task _transaction;               // runs until the current transaction has ended
    std::optional<KivoValue> _transactionId; // set in the database that Transaction passes to its action
};

} // namespace sdk

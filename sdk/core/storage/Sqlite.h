#pragma once

#include "engine/core/Future.h"
#include "engine/core/Service.h"
#include "sdk/core/storage/SqlBuilder.h"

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

    int Code = 0;               // SQLite result code, or 0
    bool IsFileDamaged() const; // SQLITE_CORRUPT or SQLITE_NOTADB
};

// A SQLite database that the native side opens. Each call is a request over the KivoChannel
// ("sqlite.invoke"), and requests are executed in order. A call that fails throws DatabaseException.
class SqliteDatabase : public engine::Service
{
public:
    // Creates or migrates the database in one transaction. A database with a later schema version is opened
    // read-only, since its data belongs to a later version of the app, which may be installed again.
    static engine::Future<std::shared_ptr<SqliteDatabase>> Open(std::string path, DatabaseSchema schema);

    // Renames the files of a closed database, to keep them as a backup when a new one replaces it. Returns
    // the new path.
    static std::string MoveToBackup(const std::string& path);

    engine::Future<QueryResult> Query(SqlStatement statement);
    engine::Future<std::int64_t> Insert(SqlStatement statement); // returns the row id
    engine::Future<std::int64_t> Update(SqlStatement statement); // returns the row count; also for Delete
    engine::Task Execute(SqlStatement statement);

    // Runs all statements in one transaction. There is no other way to begin one, so none can be left open.
    engine::Task Batch(std::vector<SqlStatement> statements);

    engine::Task Close();

    bool IsOfLaterVersion() const { return _isOfLaterVersion; }

private:
    engine::Future<KivoValue> Invoke(std::string method, KivoMap arguments);
    engine::Task Prepare(DatabaseSchema schema);
    engine::Task RollBack(); // the open transaction, if there is one

    KivoValue _id; // id on the native side; null while the database is closed
    bool _isOfLaterVersion = false;
};

} // namespace sdk

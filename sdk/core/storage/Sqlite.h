#pragma once

#include "engine/tasks/Future.h"
#include "engine/tree/Service.h"
#include "sdk/core/storage/SqlBuilder.h"
#include <functional>

namespace sdk
{

class KivoChannel;

struct QueryResult
{
    std::vector<std::string> Columns;
    std::vector<KivoList> Rows;

    const KivoValue& At(size_t row, std::string_view column) const; // null if there is no such column
};

// Statements that create the tables of a new database, and that migrate an older version.
struct DatabaseSchema
{
    int Version = 1; // or higher
    std::vector<SqlStatement> Tables;
    std::vector<std::vector<SqlStatement>> Migrations = {}; // Version - 1 steps; [0] is from version 1 to 2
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
//
// Paths are relative to the folder "databases" in Device::dataFolder and can't lead out of it, unless they are
// absolute or begin with Device::dataFolder. ":memory:" is a new database in memory.
//
// Rules for the native side; phone/SqliteHandler.h is an example:
// - A "batch" can have its own transaction: BEGIN IMMEDIATE, the statements, and COMMIT, without a
//   "transactionId". If one of them fails, roll back at once: a ROLLBACK follows, but only after the calls that
//   are already on their way.
// - A ROLLBACK can come without a "transactionId". It may fail if nothing is left to roll back.
// - A call with a "transactionId" must fail if that transaction is over: SQLite itself ends one on some errors.
// - "closeDatabase" has no "force".
class SqliteDatabase : public engine::Service
{
public:
    ~SqliteDatabase() override; // rolls back an open transaction and closes the database

    // Creates or migrates the database in one transaction. A database with a later schema version is opened
    // read-only, since its data belongs to a later version of the app, which may be installed again.
    //
    // Several parts of an app can open the same file, also at the same time, with the same schema. Each gets
    // a database of its own, whose calls wait for the transactions of the others.
    static engine::Future<std::shared_ptr<SqliteDatabase>> Open(std::string path, DatabaseSchema schema);
    static engine::Future<std::shared_ptr<SqliteDatabase>> OpenReadOnly(std::string path);

    // For databases that aren't open: what is written to an open one would be lost.
    static bool DatabaseExists(const std::string& path);
    static void DeleteDatabase(const std::string& path);
    static void Move(const std::string& from, const std::string& to); // there must be none at `to`
    static std::string MoveToBackup(const std::string& path);         // returns the new path

    engine::Future<QueryResult> Query(SqlStatement statement);
    engine::Future<std::int64_t> Insert(SqlStatement statement); // returns the row id; 0: it was ignored
    engine::Future<std::int64_t> Update(SqlStatement statement); // returns the row count; also for Delete
    engine::Task Execute(SqlStatement statement);

    // Runs all statements in one transaction.
    engine::Task Batch(std::vector<SqlStatement> statements);

    // Runs `action` in a transaction. All is rolled back if it throws, or if it or the returned task is
    // stopped, as at the end of the program.
    //
    // All other calls on the same file wait until the transaction has ended, so `action` must only use the
    // database that it gets, or one from OpenReadOnly. A transaction that makes no call for two minutes while
    // others wait fails, as it may wait for one of them. Keep transactions short: if the system kills the
    // program, the calls that wait are lost.
    engine::Task Transaction(std::function<engine::Task(SqliteDatabase&)> action);

    engine::Task Close(); // after all earlier calls; never fails

    bool IsReadOnly() const { return _connection.isReadOnly; }

private:
    // What all databases of the same file wait for.
    struct File
    {
        engine::Task opening;      // runs while one of them is opened, created or migrated
        engine::Task transactions; // runs until all transactions so far have ended
        int waitingCalls = 0;      // calls that wait for `transactions`
        int idleSeconds = 0;       // since the last call in a transaction; only counted while others wait
    };
    static std::shared_ptr<File> FileAt(const std::string& path);

    // Each call has a copy, since one that waits for a transaction can outlive the database.
    struct Connection
    {
        engine::Ref<KivoChannel> channel;
        std::shared_ptr<File> file = std::make_shared<File>();
        KivoValue id; // id on the native side; null while the database is closed
        bool isReadOnly = false;
        bool isInTransaction = false; // true for the database that Transaction passes to its action
        KivoValue transactionId;
    };

    static engine::Task WaitForTransactions(std::shared_ptr<File> file, engine::Task earlier);
    static engine::Task WaitUntilStuck(std::shared_ptr<File> file);
    static engine::Future<KivoValue> Invoke(Connection connection, std::string method, KivoMap arguments);
    static engine::Future<std::shared_ptr<SqliteDatabase>> Connect(std::string path, bool isReadOnly);
    static engine::Task CloseConnection(Connection connection);
    engine::Task Prepare(DatabaseSchema schema);
    // Rolls back the open transaction, if there is one. Later calls needn't wait for this, as requests are
    // executed in order. Keeps `inside` alive meanwhile: a stopped action runs on until its next co_await.
    static engine::Task RollBack(Connection connection, std::shared_ptr<SqliteDatabase> inside = nullptr);

    Connection _connection;
    engine::Task _closing; // a second Close waits for it, too
};

} // namespace sdk

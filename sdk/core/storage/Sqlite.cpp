#include "sdk/core/storage/Sqlite.h"

#include "engine/host/Files.h"
#include "engine/tasks/Finally.h"
#include "engine/values/Format.h"
#include "sdk/core/channel/KivoChannel.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/log/Secrets.h"
#include <algorithm>
#include <filesystem>

namespace sdk
{

using engine::Format;
using engine::Future;
using engine::Task;

static constexpr auto Tag = "KivoSqlite";

// ---------------------------------------------------------------- errors

static KivoValue Masked(const KivoValue& arguments)
{
    KivoList masked = arguments.Items();
    for (KivoValue& argument : masked)
        if (const auto* text = argument.If<std::string>())
            argument = ToSecretString(*text, 2);
    return masked;
}

DatabaseException::DatabaseException(int code, const std::string& sql, const KivoValue& arguments,
                                     const std::string& problem)
    : std::runtime_error(Format("DatabaseException({0}) sql '{1}' args {2}: {3}", code, sql,
                                Masked(arguments).ToText(), problem)),
      Code(code)
{
}

// ---------------------------------------------------------------- calls

Future<KivoValue> SqliteDatabase::Invoke(std::string method, KivoMap arguments)
{
    constexpr float InvokeTimeout = 120;
    while (_transaction.Running())
        co_await _transaction;
    const std::string sql = arguments["sql"].ToText(method);
    const bool isReading = method == "query" || method == "closeDatabase";
    if (_id.IsNull() && method != "openDatabase")
        throw DatabaseException(0, sql, {}, "This database has already been closed");
    if (_isReadOnly && !isReading)
        throw DatabaseException(0, sql, {}, "This database is read-only");
    if (!_id.IsNull())
        arguments.Set("id", _id);
    if (_transactionId)
        arguments.Set("transactionId", *_transactionId);
    try
    {
        co_return co_await KivoChannel::Shared().InvokeAsync(
            "sqlite.invoke", KivoMap{{"method", method}, {"arguments", arguments}}, InvokeTimeout);
    }
    catch (const RemoteCallException& error)
    {
        const KivoValue data = error.Error.Data.value_or(KivoValue());
        throw DatabaseException(int(data["errorResultCode"].ToInt()), data["errorData"]["sql"].ToText(sql),
                                data["errorData"]["arguments"], error.Error.Message);
    }
    catch (const ChannelTimeoutException&)
    {
        throw DatabaseException(0, sql, {},
                                Format("[{0}] sqlite channel timed out after {1}", method, InvokeTimeout));
    }
    catch (const std::exception& error)
    {
        throw DatabaseException(0, sql, {}, Format("[{0}] sqlite invoke failed: {1}", method, error.what()));
    }
}

static KivoMap ArgumentsOf(SqlStatement statement)
{
    return {{"sql", std::move(statement.Sql)}, {"arguments", std::move(statement.Arguments)}};
}

const KivoValue& QueryResult::At(size_t row, std::string_view column) const
{
    static const KivoValue none;
    const size_t index = size_t(std::ranges::find(Columns, column) - Columns.begin());
    return index < Rows.at(row).size() ? Rows[row][index] : none;
}

// Adds a row that came as a map from columns to values. Columns can be missing in it.
static void AddRow(QueryResult& result, const KivoMap& row)
{
    KivoList values(result.Columns.size());
    for (const auto& [name, value] : row)
    {
        const size_t index = size_t(std::ranges::find(result.Columns, name) - result.Columns.begin());
        if (index == result.Columns.size())
        {
            result.Columns.push_back(name);
            values.emplace_back();
        }
        values[index] = value;
    }
    result.Rows.push_back(std::move(values));
}

// The native side answers with {"columns": [..], "rows": [[..], ..]}, with a list of maps, or with null.
Future<QueryResult> SqliteDatabase::Query(SqlStatement statement)
{
    const std::string sql = statement.Sql;
    const KivoValue answer = co_await Invoke("query", ArgumentsOf(std::move(statement)));
    if (!answer.IsNull() && !answer.If<KivoList>() && !answer["columns"].If<KivoList>())
        throw DatabaseException(0, sql, {}, "Unsupported queryResult type");
    QueryResult result;
    for (const KivoValue& column : answer["columns"].Items())
        result.Columns.push_back(column.ToText());
    for (const KivoValue& row : answer["rows"].Items())
        result.Rows.push_back(row.Items());
    for (const KivoValue& row : answer.Items())
        if (const auto* map = row.If<KivoMap>())
            AddRow(result, *map);
    co_return result;
}

Future<std::int64_t> SqliteDatabase::Insert(SqlStatement statement)
{
    const KivoValue id = co_await Invoke("insert", ArgumentsOf(std::move(statement)));
    co_return id.ToInt();
}

Future<std::int64_t> SqliteDatabase::Update(SqlStatement statement)
{
    const KivoValue count = co_await Invoke("update", ArgumentsOf(std::move(statement)));
    co_return count.ToInt();
}

Task SqliteDatabase::Execute(SqlStatement statement)
{
    co_await Invoke("execute", ArgumentsOf(std::move(statement)));
}

Task SqliteDatabase::Batch(std::vector<SqlStatement> statements)
{
    if (!_transactionId)
    {
        statements.insert(statements.begin(), {"BEGIN IMMEDIATE"});
        statements.push_back({"COMMIT"});
    }
    KivoList operations;
    for (SqlStatement& statement : statements)
    {
        KivoMap operation = ArgumentsOf(std::move(statement));
        operation.Set("method", "execute");
        operations.push_back(std::move(operation));
    }
    std::exception_ptr problem;
    try
    {
        co_await Invoke(
            "batch", {{"operations", std::move(operations)}, {"noResult", true}, {"continueOnError", false}});
        co_return;
    }
    catch (const std::exception&)
    {
        problem = std::current_exception();
    }
    if (!_transactionId)
        co_await RollBack();
    std::rethrow_exception(problem);
}

Task SqliteDatabase::Transaction(std::function<Task(SqliteDatabase&)> action)
{
    while (_transaction.Running())
        co_await _transaction;
    Future<bool> ended;
    _transaction = ended;
    const auto inside = std::make_shared<SqliteDatabase>();
    inside->_id = _id;
    inside->_isReadOnly = _isReadOnly;
    Task work;
    bool isCommitted = false;
    engine::Finally end([&] {
        work.Stop();
        inside->StopTasks(); // those that the action has started
        if (isCommitted)
            ended(true);
        else
            RollBackAndEnd(inside, ended);
    });

    const KivoValue begun =
        co_await inside->Invoke("execute", {{"sql", "BEGIN IMMEDIATE"}, {"inTransaction", true}});
    inside->_transactionId = begun["transactionId"];
    work = action(*inside);
    co_await work;
    if (!work.Done())
        throw DatabaseException(0, "COMMIT", {}, "The transaction was stopped");
    co_await inside->Invoke("execute", {{"sql", "COMMIT"}, {"inTransaction", false}});
    isCommitted = true;
}

Task SqliteDatabase::RollBackAndEnd(std::shared_ptr<SqliteDatabase> inside, Future<bool> ended)
{
    co_await inside->RollBack();
    ended(true);
}

Task SqliteDatabase::RollBack()
{
    try
    {
        co_await Invoke("execute", {{"sql", "ROLLBACK"}, {"inTransaction", false}});
    }
    catch (const DatabaseException&) // the native side has already rolled back
    {
    }
}

Task SqliteDatabase::Close()
{
    if (_id.IsNull())
        co_return;
    try
    {
        co_await Invoke("closeDatabase", {});
    }
    catch (const DatabaseException& error)
    {
        Log::W(error.what(), Tag);
    }
    _id = {};
}

// ---------------------------------------------------------------- the file

// Statements that create the tables of a new file, or that migrate a file of version `stored`.
static std::vector<SqlStatement> SchemaStatements(const DatabaseSchema& schema, int stored)
{
    std::vector<SqlStatement> work = stored == 0 ? schema.Tables : std::vector<SqlStatement>();
    for (int version = std::max(stored, 1); stored > 0 && version < schema.Version; ++version)
        for (const SqlStatement& step : schema.Migrations.at(size_t(version - 1)))
            work.push_back(step);
    work.push_back({"PRAGMA user_version = " + std::to_string(schema.Version)});
    return work;
}

Task SqliteDatabase::Prepare(DatabaseSchema schema)
{
    const QueryResult answer = co_await Query({"PRAGMA user_version"});
    const int stored = int(answer.At(0, "user_version").ToInt());
    _isReadOnly = stored > schema.Version;
    if (stored >= schema.Version)
        co_return;
    Log::I(Format("{0} => {1}", stored, schema.Version), Tag);
    co_await Batch(SchemaStatements(schema, stored));
}

Future<std::shared_ptr<SqliteDatabase>> SqliteDatabase::Connect(std::string path, bool isReadOnly)
{
    auto database = std::make_shared<SqliteDatabase>();
    const KivoValue opened = co_await database->Invoke(
        "openDatabase", {{"path", path}, {"readOnly", isReadOnly}, {"singleInstance", false}});
    database->_id = opened["id"];
    if (database->_id.IsNull())
        throw DatabaseException(0, "openDatabase", {}, "No database ID returned");
    if (opened["recoveredInTransaction"].ToBool())
        co_await database->RollBack();
    database->_isReadOnly = isReadOnly;
    co_return database;
}

Future<std::shared_ptr<SqliteDatabase>> SqliteDatabase::OpenReadOnly(std::string path)
{
    return Connect(std::move(path), true);
}

Future<std::shared_ptr<SqliteDatabase>> SqliteDatabase::Open(std::string path, DatabaseSchema schema)
{
    const std::shared_ptr<SqliteDatabase> database = co_await Connect(std::move(path), false);
    std::exception_ptr problem;
    try
    {
        co_await database->Prepare(std::move(schema));
        co_return database;
    }
    catch (const std::exception& error)
    {
        Log::W(Format("Error {0} during open, closing...", error.what()), Tag);
        problem = std::current_exception();
    }
    co_await database->Close();
    std::rethrow_exception(problem);
}

// The files of a database: itself, its write-ahead log, and the index of that.
static constexpr std::initializer_list<const char*> Suffixes{"", "-wal", "-shm"};

void SqliteDatabase::Move(const std::string& from, const std::string& to)
{
    for (const char* suffix : Suffixes)
        if (engine::Files::Exists(from + suffix))
            std::filesystem::rename(from + suffix, to + suffix);
}

bool SqliteDatabase::DatabaseExists(const std::string& path)
{
    return engine::Files::Exists(path);
}

void SqliteDatabase::DeleteDatabase(const std::string& path)
{
    for (const char* suffix : Suffixes)
        engine::Files::Remove(path + suffix);
}

std::string SqliteDatabase::MoveToBackup(const std::string& path)
{
    const std::string backup = engine::Files::MoveToBackup(path);
    Move(path, backup);
    return backup;
}

} // namespace sdk

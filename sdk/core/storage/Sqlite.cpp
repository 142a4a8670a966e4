#include "sdk/core/storage/Sqlite.h"

#include "engine/core/Format.h"
#include "engine/host/Files.h"
#include "sdk/core/channel/KivoChannel.h"
#include "sdk/core/log/Log.h"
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

bool DatabaseException::IsFileDamaged() const
{
    constexpr int Corrupt = 11, NoDatabase = 26;
    return (Code & 0xFF) == Corrupt || (Code & 0xFF) == NoDatabase;
}

// ---------------------------------------------------------------- calls

Future<KivoValue> SqliteDatabase::Invoke(std::string method, KivoMap arguments)
{
    constexpr float InvokeTimeout = 120;
    const std::string sql = arguments["sql"].ToText(method);
    const bool isReading = method == "query" || method == "closeDatabase";
    if (_id.IsNull() && method != "openDatabase")
        throw DatabaseException(0, sql, {}, "This database has already been closed");
    if (_isOfLaterVersion && !isReading)
        throw DatabaseException(0, sql, {}, "a later version of the app owns this database");
    if (!_id.IsNull())
        arguments.Set("id", _id);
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
    catch (const ChannelUnavailableException& error)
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
    const size_t place = size_t(std::ranges::find(Columns, column) - Columns.begin());
    return place < Rows.at(row).size() ? Rows[row][place] : none;
}

Future<QueryResult> SqliteDatabase::Query(SqlStatement statement)
{
    const KivoValue answer = co_await Invoke("query", ArgumentsOf(std::move(statement)));
    QueryResult result;
    for (const KivoValue& column : answer["columns"].Items())
        result.Columns.push_back(column.ToText());
    for (const KivoValue& row : answer["rows"].Items())
        result.Rows.push_back(row.Items());
    for (const KivoValue& row : answer.Items()) // alternative format: each row is a map
        if (const KivoMap* map = row.If<KivoMap>())
        {
            KivoList values;
            const bool isFirst = result.Columns.empty();
            for (const auto& [name, value] : *map)
            {
                if (isFirst)
                    result.Columns.push_back(name);
                values.push_back(value);
            }
            result.Rows.push_back(std::move(values));
        }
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

// The native side rolls back a failed transaction. RollBack is for the case that it hasn't.
Task SqliteDatabase::Batch(std::vector<SqlStatement> statements)
{
    KivoList operations;
    auto add = [&](SqlStatement statement) {
        KivoMap operation = ArgumentsOf(std::move(statement));
        operation.Set("method", "execute");
        operations.push_back(std::move(operation));
    };
    add({"BEGIN IMMEDIATE"});
    for (SqlStatement& statement : statements)
        add(std::move(statement));
    add({"COMMIT"});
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
    co_await RollBack();
    std::rethrow_exception(problem);
}

Task SqliteDatabase::RollBack()
{
    try
    {
        co_await Execute({"ROLLBACK"});
    }
    catch (const std::exception&) // there is no open transaction
    {
    }
}

Task SqliteDatabase::Close()
{
    co_await Invoke("closeDatabase", {});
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
    if (stored != schema.Version)
        Log::I(Format("{0} => {1}", stored, schema.Version), Tag);
    if (stored < schema.Version)
        co_await Batch(SchemaStatements(schema, stored));
    _isOfLaterVersion = stored > schema.Version;
}

Future<std::shared_ptr<SqliteDatabase>> SqliteDatabase::Open(std::string path, DatabaseSchema schema)
{
    auto database = std::make_shared<SqliteDatabase>();
    const KivoValue opened = co_await database->Invoke(
        "openDatabase", {{"path", path}, {"readOnly", false}, {"singleInstance", false}});
    database->_id = opened["id"];
    if (database->_id.IsNull())
        throw DatabaseException(0, "openDatabase", {}, "No database ID returned");
    if (opened["recoveredInTransaction"].ToBool())
        co_await database->RollBack();
    std::exception_ptr problem;
    try
    {
        co_await database->Prepare(std::move(schema));
    }
    catch (const std::exception&)
    {
        problem = std::current_exception();
    }
    if (problem)
    {
        co_await database->Close();
        std::rethrow_exception(problem);
    }
    co_return database;
}

std::string SqliteDatabase::MoveToBackup(const std::string& path)
{
    const std::string aside = engine::Files::MoveToBackup(path);
    for (const char* ending : {"-wal", "-shm"}) // the write-ahead log and its index
        if (engine::Files::Exists(path + ending))
            std::filesystem::rename(path + ending, aside + ending);
    return aside;
}

} // namespace sdk

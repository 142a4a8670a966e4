#include "sdk/core/storage/Sqlite.h"

#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/tasks/Finally.h"
#include "engine/values/Format.h"
#include "sdk/core/channel/KivoChannel.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/log/Secrets.h"
#include <algorithm>
#include <filesystem>
#include <map>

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

static constexpr int InvokeTimeout = 120; // seconds of game time

Task SqliteDatabase::WaitForTransactions(std::shared_ptr<File> file, Task earlier)
{
    ++file->waitingCalls;
    co_await earlier;
    --file->waitingCalls;
}

// Completes once the transaction has done nothing for two minutes while other calls wait for it: it may wait
// for one of them.
Task SqliteDatabase::WaitUntilStuck(std::shared_ptr<File> file)
{
    file->idleSeconds = 0;
    while (file->idleSeconds < InvokeTimeout)
    {
        co_await engine::Seconds(1);
        if (file->waitingCalls > 0)
            ++file->idleSeconds;
    }
}

Future<KivoValue> SqliteDatabase::Invoke(Connection connection, std::string method, KivoMap arguments)
{
    const std::string sql = arguments["sql"].ToText(method);
    const bool isReading = method == "query" || method == "closeDatabase";
    if (connection.id.IsNull() && method != "openDatabase")
        throw DatabaseException(0, sql, {}, "This database has already been closed");
    if (connection.isReadOnly && !isReading)
        throw DatabaseException(0, sql, {}, "This database is read-only");
    if (!connection.isInTransaction)
        co_await WaitForTransactions(connection.file, connection.file->transactions);
    connection.file->idleSeconds = 0;
    if (!connection.id.IsNull())
        arguments.Set("id", connection.id);
    if (!connection.transactionId.IsNull())
        arguments.Set("transactionId", connection.transactionId);
    try
    {
        co_return co_await connection.channel->InvokeAsync(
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
    const KivoValue answer = co_await Invoke(_connection, "query", ArgumentsOf(std::move(statement)));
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
    const KivoValue id = co_await Invoke(_connection, "insert", ArgumentsOf(std::move(statement)));
    co_return id.ToInt();
}

Future<std::int64_t> SqliteDatabase::Update(SqlStatement statement)
{
    const KivoValue count = co_await Invoke(_connection, "update", ArgumentsOf(std::move(statement)));
    co_return count.ToInt();
}

Task SqliteDatabase::Execute(SqlStatement statement)
{
    co_await Invoke(_connection, "execute", ArgumentsOf(std::move(statement)));
}

Task SqliteDatabase::Batch(std::vector<SqlStatement> statements)
{
    if (!_connection.isInTransaction)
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
    try
    {
        co_await Invoke(
            _connection, "batch",
            {{"operations", std::move(operations)}, {"noResult", true}, {"continueOnError", false}});
    }
    catch (const std::exception&)
    {
        if (!_connection.isInTransaction)
            RollBack(_connection); // a transaction that is still open would swallow all later calls
        throw;
    }
}

Task SqliteDatabase::Transaction(std::function<Task(SqliteDatabase&)> action)
{
    if (_connection.isInTransaction)
        throw DatabaseException(0, "BEGIN", {}, "This database is already in a transaction");
    const Connection connection = _connection;
    Future<bool> ended;
    const engine::Finally end([ended] { ended(true); });
    const Task earlier = std::move(connection.file->transactions); // assigning another would stop it
    connection.file->transactions = engine::All(earlier, ended);
    co_await WaitForTransactions(connection.file, earlier);
    const auto inside = std::make_shared<SqliteDatabase>();
    inside->_connection = connection;
    inside->_connection.isInTransaction = true;
    Task work, stuck;
    bool isCommitted = false;
    const engine::Finally endWork([&] {
        work.Stop();
        stuck.Stop();
        inside->StopTasks(); // those that the action has started
        if (!isCommitted)
            RollBack(inside->_connection, inside);
        inside->_connection.id = {}; // closed for the action, which may still run
    });

    const KivoValue begun = co_await Invoke(inside->_connection, "execute",
                                            {{"sql", "BEGIN IMMEDIATE"}, {"inTransaction", true}});
    inside->_connection.transactionId = begun["transactionId"];
    work = action(*inside);
    stuck = WaitUntilStuck(connection.file);
    if (co_await engine::Any(work.Over(), stuck) == 1)
        throw DatabaseException(0, "COMMIT", {},
                                Format("The transaction has done nothing for {0} s, and others wait for it. "
                                       "Does it wait for a call that isn't part of it?",
                                       InvokeTimeout));
    if (!work.Done())
        throw DatabaseException(0, "COMMIT", {}, "The transaction was stopped");
    co_await Invoke(inside->_connection, "execute", {{"sql", "COMMIT"}, {"inTransaction", false}});
    isCommitted = true;
}

Task SqliteDatabase::RollBack(Connection connection, std::shared_ptr<SqliteDatabase>)
{
    try
    {
        co_await Invoke(connection, "execute", {{"sql", "ROLLBACK"}, {"inTransaction", false}});
    }
    catch (const DatabaseException&) // the native side has already rolled back
    {
    }
}

Task SqliteDatabase::Close()
{
    if (!_connection.id.IsNull())
        _closing = CloseConnection(_connection);
    _connection.id = {};
    return _closing;
}

Task SqliteDatabase::CloseConnection(Connection connection)
{
    try
    {
        co_await Invoke(connection, "closeDatabase", {});
    }
    catch (const DatabaseException&) // the program ends, which closes it, too
    {
    }
}

SqliteDatabase::~SqliteDatabase()
{
    StopTasks();
    Close();
}

// ---------------------------------------------------------------- opening

static constexpr auto InMemory = ":memory:";

// The path of the file that a caller means, see SqliteDatabase.
static std::string Located(const std::string& path)
{
    namespace fs = std::filesystem;
    const std::string& dataFolder = engine::ThisDevice().dataFolder;
    if (path == InMemory || fs::path(path).is_absolute())
        return path;
    if (dataFolder.empty())
        throw DatabaseException(0, "", {}, "There is no data folder for " + path);
    if (path.starts_with(dataFolder + "/"))
        return path;
    const fs::path name = fs::path(path).lexically_normal();
    if (!name.has_filename() || name == "." || *name.begin() == "..")
        throw DatabaseException(0, "", {}, "Not a file in the databases folder: " + path);
    return dataFolder + "/databases/" + name.string();
}

static void Check(const DatabaseSchema& schema)
{
    if (schema.Version < 1)
        throw DatabaseException(0, "openDatabase", {},
                                Format("Version cannot be set to {0} in OpenDatabase", schema.Version));
    if (const size_t count = schema.Migrations.size(); count + 1 < size_t(schema.Version))
        throw DatabaseException(
            0, "openDatabase", {},
            Format("There is no migration from version {0} to {1}", count + 1, count + 2));
}

// Statements that create the tables of a new file, or that migrate a file of version `stored`.
static std::vector<SqlStatement> SchemaStatements(const DatabaseSchema& schema, int stored)
{
    std::vector<SqlStatement> work = stored == 0 ? schema.Tables : std::vector<SqlStatement>();
    for (int version = std::max(stored, 1); stored > 0 && version < schema.Version; ++version)
        for (const SqlStatement& step : schema.Migrations[size_t(version - 1)])
            work.push_back(step);
    work.push_back({"PRAGMA user_version = " + std::to_string(schema.Version)});
    return work;
}

Task SqliteDatabase::Prepare(DatabaseSchema schema)
{
    const QueryResult answer = co_await Query({"PRAGMA user_version"});
    const int stored = int(answer.At(0, "user_version").ToInt());
    _connection.isReadOnly = stored > schema.Version;
    if (stored >= schema.Version)
        co_return;
    Log::I(Format("{0} => {1}", stored, schema.Version), Tag);
    co_await Batch(SchemaStatements(schema, stored));
}

Future<std::shared_ptr<SqliteDatabase>> SqliteDatabase::Connect(std::string path, bool isReadOnly)
{
    auto database = std::make_shared<SqliteDatabase>();
    Connection& connection = database->_connection;
    connection.channel = KivoChannel::Shared();
    const KivoValue opened = co_await Invoke(
        connection, "openDatabase", {{"path", path}, {"readOnly", isReadOnly}, {"singleInstance", false}});
    connection.id = opened["id"];
    if (connection.id.IsNull())
        throw DatabaseException(0, "openDatabase", {}, "No database ID returned");
    if (opened["recoveredInTransaction"].ToBool())
        co_await RollBack(connection);
    connection.isReadOnly = isReadOnly;
    co_return database;
}

Future<std::shared_ptr<SqliteDatabase>> SqliteDatabase::OpenReadOnly(std::string path)
{
    path = Located(path);
    const std::shared_ptr<File> file = FileAt(path);
    while (file->opening.Running())
        co_await file->opening;
    co_return co_await Connect(path, true);
}

std::shared_ptr<SqliteDatabase::File> SqliteDatabase::FileAt(const std::string& path)
{
    if (path == InMemory)
        return std::make_shared<File>();
    std::error_code unreadable;
    const std::string file = std::filesystem::weakly_canonical(path, unreadable).string();
    auto& files = engine::The<std::map<std::string, std::shared_ptr<File>>>();
    return files.try_emplace(file, std::make_shared<File>()).first->second;
}

Future<std::shared_ptr<SqliteDatabase>> SqliteDatabase::Open(std::string path, DatabaseSchema schema)
{
    Check(schema);
    path = Located(path);
    const std::shared_ptr<File> file = FileAt(path);
    while (file->opening.Running())
        co_await file->opening;
    Future<bool> opened;
    file->opening = opened;
    engine::Finally end([opened] { opened(true); });
    const std::shared_ptr<SqliteDatabase> database = co_await Connect(path, false);
    std::exception_ptr problem;
    try
    {
        co_await database->Prepare(std::move(schema));
        database->_connection.file = file; // its calls wait for transactions from now on; Open itself doesn't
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
    const std::string source = Located(from), target = Located(to);
    for (const char* suffix : Suffixes)
        if (engine::Files::Exists(source + suffix))
            std::filesystem::rename(source + suffix, target + suffix);
}

bool SqliteDatabase::DatabaseExists(const std::string& path)
{
    return engine::Files::Exists(Located(path));
}

void SqliteDatabase::DeleteDatabase(const std::string& path)
{
    for (const char* suffix : Suffixes)
        engine::Files::Remove(Located(path) + suffix);
}

std::string SqliteDatabase::MoveToBackup(const std::string& path)
{
    const std::string backup = engine::Files::MoveToBackup(Located(path));
    Move(path, backup);
    return backup;
}

} // namespace sdk

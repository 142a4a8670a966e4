#include "tools/levels/Maker.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace levels
{

namespace
{

using enum TileDirection;

bool ShapeHas(const std::string& shape, Cell cell, int width, int height)
{
    // From the middle, in half cells.
    int x = std::abs(2 * cell.x - width + 1), y = std::abs(2 * cell.y - height + 1);
    if (shape == "corners")
        return x + y < width + height - 4;
    if (shape == "diamond")
        return x * height + y * width <= width * height * 5 / 4;
    if (shape == "ring")
        return x > 2 || y > 2;
    if (shape == "halves")
        return y > 1;
    if (shape == "columns")
        return x != width / 2 + (width / 2 + width + 1) % 2;
    if (shape == "waist")
        return x <= y + 3;
    return true;
}

// Makes a level backwards: each step finds a position from which a move leads to the one before. The board decides
// whether it does.
class Maker
{
public:
    Maker(const Recipe& recipe, unsigned seed) : _recipe(recipe), _chance(seed) {}

    std::optional<Level> Run()
    {
        PlaceObstacles();
        for (int i = 0; i < _recipe.magic; ++i)
            if (!AddMagic(i + 1 == _recipe.magic))
                return {};
        for (int group = 1; group <= _recipe.links; ++group)
            if (!AddLinkGroup(group))
                return {};

        std::vector<TileType> kinds;
        kinds.insert(kinds.end(), _recipe.puzzles, TileType::Puzzle);
        kinds.insert(kinds.end(), _recipe.locks, TileType::Lock);
        kinds.insert(kinds.end(), _recipe.layers, TileType::Layered);
        int cells = 0;
        for (Cell cell : Cells())
            cells += IsUsed(cell);
        int wanted = int(float(cells) * _recipe.fill) / 2 - int(_steps.size());
        wanted = std::max(wanted, 0);
        // Special ones early, as long as there is room for them.
        kinds.resize(std::max(kinds.size(), size_t(wanted) * 2 / 3));
        for (size_t i = kinds.size(); i > 1; --i)
            std::swap(kinds[i - 1], kinds[size_t(Below(int(i)))]);
        kinds.resize(std::max(kinds.size(), size_t(wanted)));

        for (TileType kind : kinds)
        {
            bool isAdded = kind == TileType::Layered ? Cover() : AddPair(kind);
            if (!isAdded && kind != TileType::Normal)
                return {};
        }
        std::ranges::reverse(_steps);
        return Level{_recipe.width, _recipe.height, _now, _steps};
    }

private:
    int Below(int end) { return int(_chance() % unsigned(end)); }
    bool Happens(float share) { return float(Below(1000)) < share * 1000; }

    std::vector<Cell> Cells() const
    {
        std::vector<Cell> cells;
        for (int x = 0; x < _recipe.width; ++x)
            for (int y = 0; y < _recipe.height; ++y)
                cells.push_back({x, y});
        return cells;
    }

    bool IsUsed(Cell cell) const
    {
        return cell.x >= 0 && cell.x < _recipe.width && cell.y >= 0 && cell.y < _recipe.height &&
               ShapeHas(_recipe.shape, cell, _recipe.width, _recipe.height);
    }

    static const Piece* At(const Position& position, Cell cell)
    {
        auto found = std::ranges::find(position.pieces, cell, &Piece::cell);
        return found == position.pieces.end() ? nullptr : &*found;
    }
    bool IsFree(Cell cell) const { return IsUsed(cell) && !At(_now, cell); }

    // Empty cells that see each other; from one cell, when it is given.
    std::vector<std::pair<Cell, Cell>> PairsInSight(std::optional<Cell> only = {}) const
    {
        std::vector<std::pair<Cell, Cell>> pairs;
        for (Cell from : only ? std::vector{*only} : Cells())
            for (TileDirection towards : {Left, Right, Up, Down})
                for (Cell cell = from + StepTo(towards); (only || IsFree(from)) && _board.Contains(cell);
                     cell += StepTo(towards))
                {
                    if (At(_now, cell))
                        break;
                    if (IsUsed(cell))
                        pairs.emplace_back(from, cell);
                }
        return pairs;
    }

    // One of them, rather a wide one.
    std::pair<Cell, Cell> Pick(const std::vector<std::pair<Cell, Cell>>& pairs)
    {
        auto length = [](const auto& pair) {
            Cell way = pair.first - pair.second;
            return std::abs(way.x) + std::abs(way.y);
        };
        auto one = pairs[size_t(Below(int(pairs.size())))], other = pairs[size_t(Below(int(pairs.size())))];
        return length(one) > length(other) ? one : other;
    }

    // Goes back to that position, if this step leads from it to the present one.
    bool GoBack(const Position& before, Step step)
    {
        Board board = BoardOf(_recipe.width, _recipe.height, before);
        if (board.Pieces().size() != before.pieces.size())
            return false;
        const Piece* partner = board.At(step.partner);
        auto direct = board.PartnersOf(*board.At(step.tile));
        bool isNeedless = step.distance && std::ranges::find(direct, partner) != direct.end();
        if (isNeedless || !Play(board, step) || !IsNow(board))
            return false;
        _now = before;
        _steps.push_back(step);
        return true;
    }

    bool IsNow(const Board& board) const
    {
        Board now = BoardOf(_recipe.width, _recipe.height, _now);
        return board.LayeredDeck() == now.LayeredDeck() &&
               std::ranges::equal(board.Pieces(), now.Pieces(), [](const Piece* a, const Piece* b) {
                   return a->cell == b->cell && a->face == b->face && a->type == b->type &&
                          a->param == b->param;
               });
    }

    void PlaceObstacles()
    {
        auto cells = Cells();
        for (int left = _recipe.obstacles; left > 0;)
        {
            Cell cell = cells[size_t(Below(int(cells.size())))];
            Cell mirrored{_recipe.width - 1 - cell.x, cell.y};
            if (!IsFree(cell))
                continue;
            for (Cell place : {cell, mirrored})
                if (left > 0 && IsFree(place))
                {
                    _now.pieces.push_back({.cell = place, .type = TileType::Obstacle});
                    --left;
                }
        }
    }

    bool AddPair(TileType kind)
    {
        for (int attempt = 0; attempt < 30; ++attempt)
        {
            auto pairs = PairsInSight();
            if (pairs.empty())
                return false;
            auto [cell, other] = Pick(pairs);
            int face = Below(_recipe.faces);
            Position before = _now;
            before.pieces.push_back({.cell = cell, .face = face});
            before.pieces.push_back({.cell = other, .face = face, .type = kind});
            if (Happens(_recipe.slides) && AddPushed(before, cell, other))
                return true;
            if (GoBack(before, {cell, other}))
                return true;
        }
        return false;
    }

    // The same pair, but it has to be pushed into sight, together with the tiles ahead of it.
    bool AddPushed(const Position& met, Cell cell, Cell other)
    {
        for (int attempt = 0; attempt < 20; ++attempt)
        {
            auto towards = std::vector{Left, Right, Up, Down}[size_t(Below(4))];
            int distance = 1 + Below(4), run = 1 + Below(4);
            Position before = met;
            Cell ahead = cell;
            for (int i = 0; i < run && At(met, ahead); ++i, ahead += StepTo(towards))
                std::ranges::find(before.pieces, ahead, &Piece::cell)->cell =
                    ahead - StepTo(towards) * distance;
            bool isInside =
                std::ranges::all_of(before.pieces, [&](const Piece& piece) { return IsUsed(piece.cell); });
            Cell start = cell - StepTo(towards) * distance;
            if (isInside && At(before, other) && GoBack(before, {start, other, towards, distance}))
                return true;
        }
        return false;
    }

    // Side by side, so that each that leaves lets the others stay together.
    bool AddLinkGroup(int group)
    {
        std::vector<Cell> members;
        int size = 2 + Below(2);
        for (int attempt = 0; attempt < 100 && int(members.size()) < size; ++attempt)
        {
            auto pairs = PairsInSight();
            if (!members.empty())
                std::erase_if(pairs, [&](const auto& pair) {
                    return std::ranges::none_of(members, [&](Cell member) {
                        Cell apart = member - pair.first;
                        return std::abs(apart.x) + std::abs(apart.y) == 1;
                    });
                });
            if (pairs.empty())
                return false;
            auto [cell, other] = Pick(pairs);
            int face = Below(_recipe.faces);
            Position before = _now;
            before.pieces.push_back({.cell = cell, .face = face, .type = TileType::Link, .param = group});
            before.pieces.push_back({.cell = other, .face = face});
            if (GoBack(before, {cell, other}))
                members.push_back(cell);
        }
        return int(members.size()) == size;
    }

    // As long as all lies against one side, a magic pair leaves it as it is. Before the last of them, all had been
    // spread out.
    bool AddMagic(bool isLast)
    {
        if (!_magic)
            _magic = 1 + Below(4);
        Cell step = StepTo(TileDirection(_magic));
        auto isSettled = [&](const Position& position) {
            return std::ranges::all_of(position.pieces, [&](const Piece& piece) {
                return piece.type == TileType::Obstacle || !_board.Contains(piece.cell + step) ||
                       At(position, piece.cell + step);
            });
        };
        int others = 2 + Below(3);
        for (int attempt = 0; attempt < 3000; ++attempt)
        {
            auto pairs = PairsInSight();
            auto [cell, other] = pairs[size_t(Below(int(pairs.size())))];
            bool isMagic = others == 0;
            int face = isMagic ? _recipe.faces + _magic - 1 : Below(_recipe.faces);
            Piece piece{.cell = cell, .face = face};
            if (isMagic)
                piece.type = TileType::MagicMove, piece.param = _magic;
            Position before = _now;
            before.pieces.push_back(piece);
            piece.cell = other;
            before.pieces.push_back(piece);
            if (isMagic && isLast)
                Spread(before, step);
            else if (!isSettled(before))
                continue;
            if (!GoBack(before, {cell, other}))
                continue;
            if (isMagic)
                return true;
            --others;
        }
        return false;
    }

    // All but the latest pair, against the direction in which the magic will carry it.
    void Spread(Position& position, Cell step)
    {
        for (size_t i = 0; i + 2 < position.pieces.size(); ++i)
        {
            Piece& piece = position.pieces[i];
            for (int far = Below(4); far > 0 && piece.type != TileType::Obstacle; --far)
                if (IsUsed(piece.cell - step) && !At(position, piece.cell - step))
                    piece.cell = piece.cell - step;
        }
    }

    // Puts a tile onto one that is there already, and its twin where the two see each other.
    bool Cover()
    {
        for (int attempt = 0; attempt < 200; ++attempt)
        {
            if (_now.pieces.empty() && !AddPair(TileType::Normal))
                return false;
            Piece below = _now.pieces[size_t(Below(int(_now.pieces.size())))];
            bool isStack = below.type == TileType::Layered;
            auto pairs = PairsInSight(below.cell);
            if ((below.type != TileType::Normal && !isStack) || below.param > 2 || pairs.empty())
                continue;
            int face = Below(_recipe.faces);
            Position before = _now;
            *std::ranges::find(before.pieces, below.cell, &Piece::cell) = {
                .cell = below.cell, .face = face, .type = TileType::Layered, .param = below.param + 1};
            before.deck.insert(before.deck.begin(), below.face);
            Cell twin = Pick(pairs).second;
            before.pieces.push_back({.cell = twin, .face = face});
            if (GoBack(before, {below.cell, twin}))
                return true;
        }
        return false;
    }

    Recipe _recipe;
    std::mt19937 _chance;
    Position _now;
    std::vector<Step> _steps;
    int _magic = 0;
    Board _board{_recipe.width, _recipe.height};
};

} // namespace

Board BoardOf(int width, int height, const Position& position)
{
    Board board(width, height);
    for (const Piece& piece : position.pieces)
        board.Add(piece);
    board.SetLayeredDeck(position.deck);
    return board;
}

std::optional<Outcome> Play(Board& board, const Step& step)
{
    const Piece* tile = board.At(step.tile);
    const Piece* partner = board.At(step.partner);
    if (!tile || !partner)
        return {};
    return board.Play({tile->id, partner->id, step.direction, step.distance});
}

std::optional<Level> Make(const Recipe& recipe, unsigned seed)
{
    return Maker(recipe, seed).Run();
}

float Kindness(const Level& level, int plays)
{
    std::mt19937 chance(1);
    int cleared = 0;
    for (int i = 0; i < plays; ++i)
    {
        Board board = BoardOf(level.width, level.height, level.start);
        for (auto moves = board.FindMoves(1000); !moves.empty(); moves = board.FindMoves(1000))
        {
            auto inSight = size_t(std::ranges::count(moves, 0, &Move::distance));
            std::ranges::sort(moves, {}, &Move::distance);
            board.Play(moves[chance() % (inSight ? inSight : moves.size())]);
        }
        cleared += board.GetTileCount() == 0;
    }
    return float(cleared) / float(plays);
}

} // namespace levels

/*
 * Reads board layouts from text and deals faces onto them in such a way that a solution is known.
 * Reading leaves the faces unset. Dealing then plays the board to its end, notes which tiles leave
 * together, and only afterwards gives each of these pairs a face; the moves played become the
 * level's solution. All random choices follow from the seed. A deal that gets stuck is an empty
 * result and not an error.
 */
#include "tools/levels/BoardLayout.h"

#include "engine/host/Files.h"
#include "engine/values/Format.h"
#include <algorithm>
#include <map>
#include <random>
#include <sstream>
#include <stdexcept>

namespace levels
{

namespace
{

using engine::Format;
using enum TileDirection;

// Parses a title line such as "24 Hard, 18 faces, 55 %: Logjam".
BoardLayout ReadTitle(const std::string& line)
{
    BoardLayout layout;
    std::istringstream words(line);
    std::string difficulty, skipped;
    // Words end at spaces, so `difficulty` keeps its comma ("Hard,") and is compared with one
    // below. In the example, "faces," and "%:" are skipped, and 55 becomes 0.55.
    words >> layout.number >> difficulty >> layout.faces >> skipped >> layout.targetWinRate >> skipped >>
        std::ws;
    std::getline(words, layout.name);
    layout.targetWinRate /= 100;
    for (ENumGameMode mode :
         {ENumGameMode::Easy, ENumGameMode::Normal, ENumGameMode::Hard, ENumGameMode::SuperHard})
        if (difficulty == engine::ToText(mode) + "," && layout.faces > 0)
        {
            layout.difficulty = mode;
            return layout;
        }
    throw std::runtime_error("invalid title line: " + line);
}

// Adds the tile for a character of the layout. boards.txt explains the characters.
void AddTile(Position& start, char symbol, Cell cell)
{
    // The index in a string is the tile's param: '^' is 1, '>' is 4 and 'C' is 2. The space only
    // fills index 0; ReadRow has already removed spaces. A 'C' also adds two faces to the deck,
    // which Run sets later.
    constexpr std::string_view arrows = " ^v<>", stacks = "oBCD";
    Piece piece{.cell = cell};
    if (size_t below = stacks.find(symbol); below != stacks.npos)
    {
        piece.type = below ? TileType::Layered : TileType::Normal;
        piece.param = int(below);
        start.deck.resize(start.deck.size() + below);
    }
    else if (size_t direction = arrows.find(symbol); direction != arrows.npos)
        piece.type = TileType::MagicMove, piece.param = int(direction);
    else if (symbol >= '1' && symbol <= '9')
        piece.type = TileType::Link, piece.param = symbol - '0';
    else if (symbol == '#')
        piece.type = TileType::Obstacle;
    else if (symbol == '?')
        piece.type = TileType::Puzzle;
    else if (symbol == '*')
        piece.type = TileType::Lock;
    else
        throw std::runtime_error(Format("unknown tile character {0}", std::string(1, symbol)));
    start.pieces.push_back(piece);
}

// The first row sets the width that later rows must have. `height` is the number of rows above
// this one, and so its y.
void ReadRow(BoardLayout& layout, std::string line)
{
    std::erase(line, ' ');
    if (layout.height > 0 && int(line.size()) != layout.width)
        throw std::runtime_error(Format("board {0} has rows of different lengths", layout.number));
    for (int x = 0; x < int(line.size()); ++x)
        if (line[size_t(x)] != '.')
            AddTile(layout.start, line[size_t(x)], {x, layout.height});
    layout.width = int(line.size());
    ++layout.height;
}

class FaceAssigner
{
public:
    FaceAssigner(const BoardLayout& layout, unsigned seed)
        : _layout(layout), _random(seed), _slides(seed % 10)
    {
    }

    // Clears the board with random moves while all tiles have the same face. Then the two tiles of each
    // removed pair get a common face, so these moves are a solution. nullopt if the moves run out too early.
    std::optional<Level> Run()
    {
        Level level{_layout.width, _layout.height, _layout.start, {}};
        for (Piece& piece : level.start.pieces)
            if (piece.type == TileType::MagicMove) // only matches an arrow of the same direction
                piece.face = _layout.faces + int(piece.param) - 1;

        // With 18 faces, the arrows now have faces 18 to 21, apart from the 0 to 17 of other
        // tiles. The board is built after that so that it tells the directions apart.
        Board board = BoardOf(level.width, level.height, level.start);
        std::map<int, int*> faces; // where each piece's face is stored in `level`, by piece id
        // From here on `pieces` and `deck` must not grow, as the map and the pairs point into
        // them.
        for (Piece& piece : level.start.pieces)
            faces[board.At(piece.cell)->id] = &piece.face;
        auto hidden = level.start.deck.begin();
        std::vector<std::pair<int*, int*>> pairs;
        while (board.GetTileCount())
        {
            auto step = PickStep(board);
            if (!step)
                return {};
            level.solution.push_back(*step);
            // Both tiles are looked up before the move, since the step's cells hold only until
            // then.
            const Piece* tile = board.At(step->tile);
            if (tile->type != TileType::MagicMove)
                pairs.emplace_back(faces[tile->id], faces[board.At(step->partner)->id]);
            auto result = Play(board, *step);
            // Deck faces are assigned in the order of uncovering, which is the same when the
            // solution is replayed.
            for (const Piece& piece : result->uncovered)
                faces[piece.id] = &*hidden++;
        }

        // 40 pairs and 18 faces give faces 0 to 3 three pairs each and the others two. Without the
        // shuffle, faces would follow the order of removal.
        std::ranges::shuffle(pairs, _random);
        for (size_t i = 0; i < pairs.size(); ++i)
            *pairs[i].first = *pairs[i].second = int(i) % _layout.faces;
        return level;
    }

private:
    std::optional<Step> PickStep(const Board& board)
    {
        std::vector<Step> inSight, pushed;
        for (const Piece* piece : board.Pieces())
        {
            auto partners = board.FindMatches(*piece);
            for (const Piece* partner : partners)
                inSight.push_back({piece->cell, partner->cell});
            for (TileDirection towards : {Left, Right, Up, Down})
            {
                Slide slide = board.FindSlide(*piece, towards);
                // Leaves out partners that the tile matches without a slide, so that these steps
                // really need one.
                for (int distance = 1; distance <= slide.maxDistance; ++distance)
                    for (const Piece* partner : board.FindMatchesAfter(slide, distance))
                        if (std::ranges::find(partners, partner) == partners.end())
                            pushed.push_back({piece->cell, partner->cell, towards, distance});
            }
        }
        // Seed 13 gives _slides = 3, so about 30 % of the picks prefer a slide. If the preferred
        // list is empty the other one is used, so `steps` is empty only when there is no move at
        // all.
        bool isPushed = inSight.empty() || _random() % 10 < _slides;
        auto& steps = isPushed && !pushed.empty() ? pushed : inSight;
        if (steps.empty())
            return {};
        return steps[_random() % steps.size()];
    }

    const BoardLayout& _layout;
    std::mt19937 _random;
    unsigned _slides; // about this many of ten pairs need a slide to match
};

} // namespace

std::vector<BoardLayout> ReadLayouts(const std::string& file)
{
    auto text = engine::Files::Read(file);
    if (!text)
        throw std::runtime_error("can't read " + file);
    std::vector<BoardLayout> layouts;
    std::istringstream lines(*text);
    for (std::string line; std::getline(lines, line);)
    {
        if (line.empty() || line.starts_with("//"))
            continue;
        // A colon marks a title, so rows can't contain one. The first line that isn't skipped must
        // be a title, as a row needs a layout to go to.
        if (layouts.empty() || line.find(':') != line.npos)
            layouts.push_back(ReadTitle(line));
        else
            ReadRow(layouts.back(), line);
    }
    return layouts;
}

std::optional<Level> Deal(const BoardLayout& layout, unsigned seed)
{
    return FaceAssigner(layout, seed).Run();
}

} // namespace levels

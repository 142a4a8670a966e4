/*
 * Turns a short text into a board and a board back into text, so that tests can state positions
 * readably. Words are separated by spaces: a dot is an empty cell, # an obstacle, a slash starts a
 * new row, and a letter is a face, with an optional mark for the type of the tile. ParsePiece and
 * TextOfPiece have to agree on these marks, or a board would not come back as the text it was made
 * from.
 */
#include "rules/BoardText.h"

#include "game/rules/LinkGroup.h"
#include <algorithm>
#include <sstream>

namespace game
{
namespace
{

// The position of an arrow is the param of its tile, so ^ is 1 and > is 4, and the order must not
// change.
const std::string arrows = " ^v<>";

Piece ParsePiece(const std::string& word)
{
    if (word == "#")
        return {.face = 0, .type = TileType::Obstacle};
    // a++ becomes face 0 with param 2, and c31 becomes face 2 with param 31.
    Piece piece{.face = word[0] - 'a'};
    char mark = word.size() > 1 ? word[1] : ' ';
    if (mark == '?')
        piece.type = TileType::Puzzle;
    else if (mark == '!')
        piece.type = TileType::Lock;
    else if (mark == '+')
        piece.type = TileType::Layered, piece.param = (long long)word.size() - 1;
    else if (mark >= '0' && mark <= '9')
        piece.type = TileType::Link, piece.param = std::stoi(word.substr(1));
    else if (mark != ' ')
        piece.type = TileType::MagicMove, piece.param = (long long)arrows.find(mark);
    return piece;
}

std::string TextOfPiece(const Piece& piece)
{
    std::string face(1, char('a' + piece.face));
    switch (piece.type)
    {
    case TileType::Obstacle:
        return "#";
    case TileType::Puzzle:
        return face + "?";
    case TileType::Lock:
        return face + "!";
    case TileType::Link:
        return face + std::to_string(LinkGroup::Of(piece));
    case TileType::MagicMove:
        return face + arrows[size_t(piece.param)];
    case TileType::Layered:
        return face + std::string(size_t(piece.param), '+');
    default:
        return face;
    }
}

} // namespace

Board MakeBoard(const std::string& text, const std::string& deck)
{
    // Pieces are collected first because the size is known only at the end: the widest row, and
    // one row more than there are slashes.
    std::vector<Piece> pieces;
    Cell cell;
    int width = 0;
    std::istringstream words(text);
    for (std::string word; words >> word;)
    {
        if (word == "/")
        {
            cell = {0, cell.y + 1};
            continue;
        }
        if (word != ".")
        {
            pieces.push_back(ParsePiece(word));
            pieces.back().cell = cell;
        }
        width = std::max(width, ++cell.x);
    }
    Board board(width, cell.y + 1);
    for (const Piece& piece : pieces)
        board.Add(piece);
    std::vector<int> faces;
    for (char face : deck)
        faces.push_back(face - 'a');
    board.SetLayeredDeck(faces);
    return board;
}

std::string TextOf(const Board& board)
{
    return TextOf(board, {}, 0);
}

std::string TextOf(const Board& board, const Slide& slide, int distance)
{
    std::vector<std::string> words(size_t(board.Width() * board.Height()), ".");
    for (const Piece* piece : board.Pieces())
    {
        // Compares addresses, so the slide has to come from this same board and not from a copy.
        bool isMoved = std::ranges::find(slide.pieces, piece) != slide.pieces.end();
        Cell cell = piece->cell + OffsetOf(slide.direction) * (isMoved ? distance : 0);
        words[size_t(cell.y * board.Width() + cell.x)] = TextOfPiece(*piece);
    }
    std::string text;
    // With a width of 2, the word at index 2 starts a row and gets a slash in front.
    for (size_t i = 0; i < words.size(); ++i)
        text += (i == 0 ? "" : i % size_t(board.Width()) ? " " : " / ") + words[i];
    return text;
}

bool operator==(const Board& a, const Board& b)
{
    // The ID counters are compared, too, so boards that look alike as text can differ.
    GridSaveData one = a.Save(), other = b.Save();
    return a.Width() == b.Width() && a.Height() == b.Height() && one.tiles == other.tiles &&
           one.layeredDeck == other.layeredDeck && one.currentNormalTileId == other.currentNormalTileId &&
           one.currentSpecialTileId == other.currentSpecialTileId;
}

} // namespace game

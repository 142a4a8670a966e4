/*
 * Creates tiles from their prefab, shows pieces on them and checks the resulting nodes: sprites,
 * positions, rotation and alpha. The tests get their tiles from the fixture's Add and drive them
 * through Tile's own methods, while player.Wait lets pass the time that animations need. Child
 * nodes are looked up by name, so renaming one in the prefab breaks the tests that use it. Some
 * tests change settings in the shared managers first, because the look of a tile depends on them.
 */
#include "game/board/Tile.h"

#include "game/GamePlayer.h"
#include "game/board/TileSprites.h"
#include "game/player/RemoteConfigManager.h"
#include <set>

namespace game
{
namespace
{

class TileTest : public ::testing::Test
{
protected:
    GamePlayer player;

    Ref<Tile> Add(const Piece& piece)
    {
        auto tile = Scene::Root().AddTemplate("Assets/QNGame/Bundles/Prefab/Tile.prefab")->Get<Tile>();
        tile->Show(piece);
        return tile;
    }

    static bool IsLit(Ref<Tile> tile) { return tile->node.Child("tileSelect")->Visible(); }
};

TEST_F(TileTest, HighlightStaysUntilAllReasonsAreCleared)
{
    Ref<Tile> tile = Add({.id = 1});
    tile->SetHighlight(ETileHighlightState::SameType, true);
    tile->SetHighlight(ETileHighlightState::Hint, true);
    tile->SetHighlight(ETileHighlightState::SameType, false);
    EXPECT_TRUE(IsLit(tile));

    // Selecting and deselecting must not put out the light while the hint still asks for it.
    tile->SetSelected(true);
    tile->SetSelected(false);
    EXPECT_TRUE(IsLit(tile));

    tile->SetHighlight(ETileHighlightState::Hint, false);
    EXPECT_FALSE(IsLit(tile));
}

TEST_F(TileTest, PuzzleTilesAreHighlightedOnlyByHints)
{
    Ref<Tile> tile = Add({.id = 1, .type = TileType::Puzzle});
    for (auto reason : {ETileHighlightState::EliminatePreview, ETileHighlightState::SameType,
                        ETileHighlightState::MultiSelect})
        tile->SetHighlight(reason, true);
    EXPECT_FALSE(IsLit(tile));
    tile->SetHighlight(ETileHighlightState::Hint, true);
    EXPECT_TRUE(IsLit(tile));
}

TEST_F(TileTest, AStyleMayHaveFacesThatAreWholeTiles)
{
    // Both settings are changed before Add, so that the tile is shown in this style from the
    // start.
    ConfigManager::Instance().tileStyles[0].isUseIconToBackground = true;
    ConfigManager::Instance().tileStyles[0].shadowImageName.clear();
    Ref<Node> card = Add({.id = 1, .face = 3})->node.Child("an_card");
    EXPECT_EQ(card->sprite, TileSprites::Instance().Face(3));
    EXPECT_FALSE(card->Child("img_face")->Shown());
    EXPECT_TRUE(TileSprites::Instance().Shadow().empty());
    // An arrow has a picture of its own, so it needs img_face even where the faces are whole
    // tiles.
    const Ref<Tile> arrow = Add({.id = 2, .type = TileType::MagicMove, .param = 1});
    EXPECT_TRUE(arrow->node.Child("img_face")->Shown());
}

TEST_F(TileTest, DealInAnimationsEndInTheStartState)
{
    // One past SlideFromSides, which has to stay the last effect for this loop to reach all of
    // them.
    const int unknown = int(DealInEffectType::SlideFromSides) + 1; // from a mistake in the configuration
    for (int effect = 0; effect <= unknown; ++effect)
    {
        SCOPED_TRACE(ToText(DealInEffectType(effect)));
        Ref<Tile> tile = Add({.id = 1});
        // Position and scale differ from the defaults, so an animation that ends at the origin or
        // at full size is noticed. The comparisons below are exact: the end state has to be set,
        // not merely approached.
        tile->node.position = {-210, 84};
        tile->node.scale = 0.51f;
        Task coming = tile->PlayShowAnimation(0.3f, DealInEffectType(effect), 0.4f, 1440, true);
        player.Wait(0.45f);
        EXPECT_EQ(tile->node.alpha, 0);
        // The tile is still invisible after 0.45 seconds and must have arrived after 1.25.
        player.Wait(0.8f);
        EXPECT_TRUE(coming.Done());
        EXPECT_EQ(tile->node.position, (Vec2{-210, 84}));
        EXPECT_EQ(tile->node.scale, 0.51f);
        EXPECT_EQ(tile->node.rotation, 0);
        EXPECT_EQ(tile->node.alpha, 1);
    }
}

TEST_F(TileTest, HintShakeRestoresTheRotation)
{
    Ref<Tile> tile = Add({.id = 1});
    Ref<Node> card = tile->node.Child("an_card");
    float seconds = tile->PlayHintShakeAnimation();
    player.Wait(0.1f);
    EXPECT_NE(card->rotation, 0);
    player.Wait(seconds);
    EXPECT_EQ(card->rotation, 0);

    tile->PlayHintShakeAnimation();
    player.Wait(0.1f);
    // The rotation is checked without a wait, so stopping has to reset it at once. The later check
    // shows that nothing of the shake goes on.
    tile->StopHintShakeAnimation();
    EXPECT_EQ(card->rotation, 0);
    player.Wait(seconds);
    EXPECT_EQ(card->rotation, 0);
}

// Also if it is highlighted meanwhile. The upper card of a stack stays raised.
TEST_F(TileTest, RefusedTileReturnsToItsPlace)
{
    for (auto [type, place] : {std::pair{TileType::Normal, Vec2{}}, {TileType::Layered, {0, 30}}})
    {
        Ref<Tile> tile = Add({.id = 1, .type = type, .param = 1});
        Ref<Node> card = tile->node.Child("an_card");
        tile->PlayRejectAnimation();
        player.Wait(0.1f);
        EXPECT_NE(card->position, place);
        // Starts while the card is still out of place, so two animations work on the same card.
        // The shake must not keep the other from bringing it back.
        tile->PlayHintShakeAnimation();
        player.Wait(1);
        EXPECT_EQ(card->position, place);
    }
}

TEST_F(TileTest, OutlineSurroundsTheLinkGroup)
{
    using enum TileDirection;
    struct Case
    {
        std::vector<TileDirection> neighbors;
        std::multiset<std::string> pieces; // name and position
    };
    // A side without a neighbor gets a line. With only Right linked, the lines are at the left,
    // top and bottom, and the horizontal ones shift by 24.5 towards the open side. A diagonal
    // neighbor alone links nothing, so not even the icon appears. Next to a linked side it adds an
    // inner corner, as for Up with LeftUp.
    for (const Case& shape : {
             Case{{}, {}},
             Case{{LeftUp}, {}},
             Case{{Right},
                  {"corner_up -74 74", "line_v -92 0", "corner_down -74 -74", "line_h 24.5 92",
                   "line_h 24.5 -92", "icon 0 0"}},
             Case{{Left, Right}, {"line_h 0 92", "line_h 0 -92", "icon 0 0"}},
             Case{{Up, LeftUp, Down}, {"corner_up -110 90", "line_v -92 -16.5", "line_v 92 0", "icon 0 0"}},
             Case{{Left, LeftUp, Right},
                  {"corner_down -90 110", "line_h 16.5 92", "line_h 0 -92", "icon 0 0"}},
             Case{{Up, Down, Left, Right}, {"icon 0 0"}},
         })
    {
        Ref<Tile> tile = Add({.id = 1, .type = TileType::Link, .param = 13});
        // Shows another shape first, whose pieces must be gone after the second call.
        tile->ShowLinks({Left, Up});
        tile->ShowLinks(shape.neighbors);
        player.Wait(0.02f);

        // A multiset, because a set would hide a piece that was added twice at the same place.
        std::multiset<std::string> pieces;
        for (const Ref<Node>& piece : tile->node.FindAll("LinkMask"))
        {
            // Six is the length of "/link_". A sprite ending in "/link_corner_up_3" gives
            // "corner_up_3", and without the last two characters "corner_up".
            std::string name = piece->sprite.substr(piece->sprite.find("/link_") + 6);
            ASSERT_TRUE(name.ends_with("_3"));
            pieces.insert(
                Format("{0} {1} {2}", name.substr(0, name.size() - 2), piece->position.x, piece->position.y));
        }
        EXPECT_EQ(pieces, shape.pieces);
        tile->node.DestroyNow();
    }
}

TEST_F(TileTest, DecorationIsRemovedWhenTheTypeChanges)
{
    Ref<Tile> tile = Add({.id = 1, .face = 4, .type = TileType::Layered, .param = 2});
    EXPECT_EQ(tile->node.Child("txt_count")->text, "2");
    tile->Show({.id = 1, .face = 4});
    EXPECT_FALSE(tile->node.FindChild("txt_count"));
    EXPECT_EQ(tile->node.Child("an_card")->position, Vec2{});
}

TEST_F(TileTest, DecorationDisappearsBeforeTheTile)
{
    for (auto [type, decoration] : {std::pair{TileType::Puzzle, "TileCloth"}, {TileType::Lock, "img_ice"}})
    {
        Ref<Tile> tile = Add({.id = 1, .type = type});
        EXPECT_EQ(tile->node.Child(decoration)->alpha, 1);
        tile->PlayEliminateEffect();
        // The delay comes from the same table as the type's other properties, so the test follows
        // when it is changed there.
        player.Wait(FuncOf(type).playDelayTime + 0.02f);
        EXPECT_EQ(tile->node.Child(decoration)->alpha, 0);
    }
}

TEST_F(TileTest, AGhostLooksLikeItsTile)
{
    Ref<Tile> tile = Add({.id = 1, .type = TileType::MagicMove, .param = int(TileDirection::Left)});
    tile->SetSelected(true);
    // Copied while selected, so the copy starts with the selection mark, and SetGhost has to
    // remove it.
    Ref<Node> ghost = tile->node.Copy();
    ghost->Get<Tile>()->SetGhost();
    EXPECT_TRUE(ghost->Child("an_card")->sprite.ends_with("bg_arrow"));
    EXPECT_TRUE(ghost->Child("img_face")->sprite.ends_with("arrow_left"));
    EXPECT_FALSE(ghost->Child("tileSelect")->Visible());
}

TEST_F(TileTest, NumeralStyleChangesWithTheNextBoard)
{
    TileSprites& faces = TileSprites::Instance();
    RemoteConfigManager::Instance().tileFace.style = "number";
    EXPECT_TRUE(faces.Face(6).ends_with("/icon_mahjong_wan_7"));
    // Until this call the faces keep their old names, so a style that arrives during a game
    // doesn't change the board in play. Face 9 is a wind and has no numeral to change.
    faces.PrepareForBoard();
    EXPECT_TRUE(faces.Face(6).ends_with("/icon_mahjong_7"));
    EXPECT_TRUE(faces.Face(9).ends_with("/icon_mahjong_wind_east"));
}

} // namespace
} // namespace game

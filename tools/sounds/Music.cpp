#include "Music.h"
#include "Instruments.h"
#include <cmath>
#include <map>
#include <numbers>
#include <sstream>
#include <stdexcept>

constexpr double Quaver = 30.0 / 70; // seconds, at 70 beats a minute

// Four bars in each block, a place for each quaver. Small letters are played softly. What is played rings on until
// it fades; at the end it rings into the beginning.
static const char* const Score = R"(
ground | D2 .  .  .  A2 .  .  . | D3 .  .  .  .  .  .  . | D2 .  .  .  A2 .  .  . | E3 .  .  .  .  .  .  . |
zither | .  .  .  .  .  .  .  . | .  .  .  .  a4 .  .  . | D5 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reply  | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  F4 .  .  . | a4 .  .  .  .  .  .  . |
robin  | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  A7 .  .  . |
wind   | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | A3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reeds  | .  .  .  .  .  .  .  . | A4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | F4 .  .  .  .  .  .  . |

ground | D2 .  A2 .  D3 .  .  . | D2 .  a2 .  .  .  .  . | B2 .  F3 .  .  .  .  . | B2 .  .  .  f3 .  .  . |
zither | A4 .  .  D5 .  E5 .  . | .  .  .  .  .  .  e5 . | B4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
pulled | .  .  .  .  .  .  .  . | F5 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reply  | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  F4 .  A4 . | B4 .  .  a4 .  .  .  . |
wind   | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | F4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reeds  | .  .  .  .  .  .  .  . | A3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | D4 .  .  .  .  .  .  . |

ground | D2 .  A2 .  D3 .  .  . | F2 .  d3 .  .  .  .  . | A2 .  E3 .  .  .  .  . | A2 .  .  .  e3 .  .  . |
zither | .  .  A4 .  D5 .  E5 . | A5 .  .  .  F5 .  .  . | E5 .  .  .  .  .  d5 . | e5 .  .  .  .  .  .  . |
reply  | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  B4 .  a4 . |
thrush | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | E7 .  .  .  .  .  .  . |
wind   | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | A3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reeds  | .  .  .  .  .  .  .  . | F4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | E4 .  .  .  .  .  .  . |

ground | B2 .  .  .  F3 .  .  . | B2 .  .  .  .  .  .  . | E2 .  .  .  B2 .  .  . | A2 .  .  .  .  .  .  . |
reply  | F4 .  .  B4 .  A4 .  . | F4 .  .  .  .  .  .  . | E4 .  .  F4 .  A4 .  . | B4 .  .  .  .  .  .  . |
zither | .  .  .  .  .  .  .  . | .  .  .  .  d5 .  f5 . | .  .  .  .  .  .  .  . | .  .  .  .  e5 .  .  . |
wind   | B3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | E4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reeds  | .  .  .  .  .  .  .  . | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | A4 .  .  .  .  .  .  . |

ground | D2 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | a2 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
bowl   | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
zither | .  .  .  .  .  .  .  . | .  .  .  .  a5 .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reply  | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  d4 .  .  .  .  . | .  .  a3 .  .  .  .  . |
thrush | .  .  .  .  D7 .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  B6 .  . | .  .  .  .  .  .  .  . |
drop   | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | A5 .  .  .  .  e5 .  . |
wind   | A4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reeds  | .  .  .  .  .  .  .  . | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | F4 .  .  .  .  .  .  . |

ground | B2 .  .  .  .  .  .  . | F2 .  .  .  .  .  .  . | E2 .  .  .  .  .  .  . | A2 .  .  .  .  .  .  . |
ripple | .  F3 B3 D4 F4 D4 B3 . | .  F3 A3 D4 F4 D4 A3 . | .  E3 B3 E4 F4 E4 B3 . | .  E3 A3 D4 E4 .  .  . |
zither | .  .  .  .  .  .  .  . | F5 .  .  .  .  .  e5 . | B4 .  .  .  .  .  .  . | .  .  .  .  D5 .  e5 . |
wind   | B3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | E4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reeds  | .  .  .  .  .  .  .  . | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | A4 .  .  .  .  .  .  . |

ground | D2 .  .  .  .  .  .  . | B2 .  .  .  .  .  .  . | E2 .  .  .  .  .  .  . | A2 .  .  .  .  .  .  . |
ripple | .  A3 D4 F4 A4 F4 D4 . | .  F3 B3 D4 F4 D4 B3 . | .  B3 E4 A4 B4 A4 E4 . | .  A3 E4 A4 .  .  .  . |
zither | .  .  .  .  A5 .  .  . | B5 .  .  A5 .  .  F5 . | E5 .  .  .  .  .  .  . | .  .  .  .  A4 .  b4 . |
pulled | F5 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
wind   | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | B3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reeds  | .  .  .  .  .  .  .  . | F4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | E4 .  .  .  .  .  .  . |

ground | D2 .  .  .  .  .  .  . | F2 .  .  .  D3 .  .  . | B2 .  .  .  F3 .  .  . | A2 .  .  .  .  .  .  . |
ripple | .  A3 D4 F4 A4 F4 D4 . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
zither | D5 .  .  .  .  .  .  . | .  .  .  .  F5 .  E5 . | D5 .  .  .  a4 .  .  . | .  .  .  .  .  .  .  . |
reply  | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  F4 .  e4 .  .  . |
robin  | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  f7 .  . |
wind   | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | F4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reeds  | .  .  .  .  .  .  .  . | A3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | D4 .  .  .  .  .  .  . |

ground | E2 .  .  .  B2 .  .  . | e3 .  .  .  .  .  .  . | A2 .  .  .  e3 .  .  . | .  .  .  .  .  .  .  . |
bowl   | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | A3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
zither | E5 .  .  .  .  .  .  . | .  .  .  .  b4 .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reply  | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  a4 .  .  . | e4 .  .  .  .  .  .  . |
robin  | .  .  .  .  .  .  .  . | .  .  B7 .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
drop   | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  F5 .  .  .  . |
wind   | E4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | A4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reeds  | .  .  .  .  .  .  .  . | B3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | E4 .  .  .  .  .  .  . |

ground | D2 .  .  .  A2 .  .  . | D2 .  .  .  .  .  .  . | B2 .  .  .  .  .  .  . | B2 .  .  .  f3 .  .  . |
zither | D5 .  .  F5 .  A5 .  . | f5 .  .  .  .  .  .  . | E5 .  .  F5 .  D5 .  . | b4 .  .  .  .  .  .  . |
reply  | .  .  .  .  .  .  .  . | d4 .  .  f4 .  a4 .  . | f4 .  .  .  .  .  .  . | E4 .  .  F4 .  D4 .  . |
wind   | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | B3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reeds  | .  .  .  .  .  .  .  . | A4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | F4 .  .  .  .  .  .  . |

ground | E2 .  .  .  B2 .  .  . | F2 .  .  .  d3 .  .  . | A2 .  .  .  E3 .  .  . | a2 .  .  .  .  .  .  . |
zither | .  .  .  .  A4 .  B4 . | D5 .  .  .  .  .  .  . | .  .  .  .  F5 .  e5 . | .  .  .  .  .  .  .  . |
reply  | b3 .  .  .  .  .  .  . | .  .  .  .  F4 .  .  . | a4 .  .  .  .  .  .  . | .  .  e4 .  .  a3 .  . |
robin  | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  A7 .  .  .  .  .  . |
wind   | E4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | A3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reeds  | .  .  .  .  .  .  .  . | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | E4 .  .  .  .  .  .  . |

ground | D2 .  .  .  .  .  .  . | D2 .  a2 .  .  .  .  . | B2 .  F3 .  .  .  .  . | b2 .  .  .  .  .  .  . |
reply  | A3 .  .  D4 .  E4 .  . | F4 .  .  .  .  .  e4 . | B3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
zither | .  .  .  .  .  .  .  . | .  .  .  .  a5 .  .  . | .  .  .  .  f5 .  d5 . | .  .  .  .  .  .  .  . |
thrush | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  D7 .  .  .  .  . |
wind   | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | F4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reeds  | .  .  .  .  .  .  .  . | A4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | B3 .  .  .  .  .  .  . |

ground | D2 .  A2 .  D3 .  .  . | E2 .  B2 .  .  .  .  . | F2 .  d3 .  .  .  .  . | A2 .  e3 .  .  .  .  . |
zither | .  .  .  .  A5 .  F5 . | E5 .  .  .  b4 .  .  . | .  .  A4 .  D5 .  .  . | .  .  .  .  .  .  .  . |
pulled | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | E5 .  .  .  .  .  .  . |
reply  | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  F4 .  e4 . |
wind   | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | A3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reeds  | .  .  .  .  .  .  .  . | B3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | E4 .  .  .  .  .  .  . |

ground | D2 .  .  .  A2 .  .  . | d3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
bowl   | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
zither | D5 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reply  | .  .  .  .  .  .  d4 . | .  .  .  .  a3 .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
thrush | .  .  .  .  .  .  .  . | .  .  .  .  .  .  A6 . | .  .  .  .  .  .  .  . | .  .  f6 .  .  .  .  . |
wind   | A4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | F4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reeds  | .  .  .  .  .  .  .  . | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | F4 .  .  .  .  .  .  . |
)";

struct Note
{
    std::string voice, name;
    bool isSoft;
    double at; // seconds
};

struct Piece
{
    std::vector<Note> notes;
    double seconds = 0;
};

static Piece Read(const std::string& score)
{
    Piece piece;
    double block = 0;
    std::istringstream lines(score);
    for (std::string line; std::getline(lines, line);)
    {
        if (line.empty())
            block = piece.seconds;
        std::istringstream places(line);
        std::string voice;
        places >> voice;
        double at = block;
        for (std::string name; places >> name;)
        {
            if (name == "|")
                continue;
            if (name != ".")
                piece.notes.push_back({voice, name, name[0] >= 'a', at});
            at += Quaver;
        }
        if (piece.seconds > block && at != piece.seconds)
            throw std::runtime_error(voice + ": not as long as the line above");
        piece.seconds = at;
    }
    return piece;
}

struct Player
{
    double volume, side;
    double far; // how much of it comes back from the garden walls
    Tone (*play)(std::string_view note, double force);
};

static const std::map<std::string, Player> Players{
    {"zither", {0.5, 0.15, 0.3, String}},
    {"pulled", {0.5, 0.15, 0.3, [](auto note, double force) { return PulledUp(String(note, force), 2); }}},
    {"reply", {0.5, -0.35, 0.3, Lute}},
    {"ripple", {0.2, -0.1, 0.35, [](auto note, double force) { return String(note, force - 0.3); }}},
    {"ground", {0.38, 0, 0.15, [](auto note, double force) { return String(note, force - 0.1); }}},
    {"bowl", {0.4, 0.1, 0.3, [](auto note, double) { return Bowl(note); }}},
    {"drop", {0.15, -0.6, 1, [](auto note, double) { return Drop("D4", note); }}},
    {"thrush", {0.025, 0.7, 4, [](auto note, double) { return Bird(note, 0.2); }}},
    {"robin", {0.02, -0.8, 4, [](auto note, double) { return Bird(note, 0.1); }}},
    {"wind", {0.1, -0.5, 0.2, [](auto note, double) { return Wind(note, 36 * Quaver); }}},
    {"reeds", {0.1, 0.5, 0.2, [](auto note, double) { return Wind(note, 36 * Quaver); }}},
};

Sound Music()
{
    Piece piece = Read(Score);
    Sound near, far;
    Chance chance;
    for (const Note& note : piece.notes)
    {
        // Four bars are a breath: slow and soft where it comes and goes, and no hand is a clock.
        double breath = 2 * std::numbers::pi * note.at / (32 * Quaver);
        double at = note.at + 0.15 * std::sin(breath) + 0.015 * (1 + chance());
        double force = (note.isSoft ? 0.4 : 0.65) - 0.08 * std::cos(breath) + 0.08 * chance();

        const Player& player = Players.at(note.voice);
        double volume = player.volume * (0.4 + force);
        Tone tone = player.play(note.name, force);
        near.Add(tone, at, volume, player.side);
        far.Add(tone, at, volume * player.far, player.side);
    }
    near.Add(Echoes(far, 2.6));
    near.LoopAt(piece.seconds);
    near.PeakAt(-15);
    return near;
}

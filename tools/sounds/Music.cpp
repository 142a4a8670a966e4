#include "Music.h"
#include "Instruments.h"
#include <map>
#include <sstream>

constexpr double Quaver = 30.0 / 70; // seconds, at 70 beats a minute

// Four bars in each block, a place for each quaver. Small letters are played softly. What is played rings on.
static const char* const Score = R"(
ground | D2 .  .  .  A2 .  .  . | D3 .  .  .  .  .  .  . | D2 .  .  .  A2 .  .  . | E3 .  .  .  .  .  .  . |
zither | .  .  .  .  .  .  .  . | .  .  .  .  A4 .  .  . | D5 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reply  | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  F4 .  .  . | A4 .  .  .  .  .  .  . |
wind   | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | A3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
robin  | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  A7 .  .  . |

ground | D2 .  A2 .  D3 .  .  . | D2 .  A2 .  .  .  .  . | B2 .  F3 .  .  .  .  . | B2 .  .  .  F3 .  .  . |
zither | A4 .  .  D5 .  E5 .  . | .  .  .  .  .  .  E5 . | B4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
pulled | .  .  .  .  .  .  .  . | F5 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reply  | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  F4 .  A4 . | B4 .  .  A4 .  .  .  . |
wind   | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | F4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |

ground | D2 .  A2 .  D3 .  .  . | F2 .  D3 .  .  .  .  . | A2 .  E3 .  .  .  .  . | A2 .  .  .  E3 .  .  . |
zither | A4 .  .  D5 .  E5 .  . | A5 .  .  .  F5 .  .  . | E5 .  .  .  .  .  D5 . | E5 .  .  .  .  .  .  . |
reply  | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  B4 .  A4 . |
wind   | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | A3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |

ground | B2 .  .  .  F3 .  .  . | B2 .  .  .  .  .  .  . | E2 .  .  .  B2 .  .  . | A2 .  .  .  .  .  .  . |
reply  | F4 .  .  B4 .  A4 .  . | F4 .  .  .  .  .  .  . | E4 .  .  F4 .  A4 .  . | B4 .  .  .  .  .  .  . |
zither | .  .  .  .  .  .  .  . | .  .  .  .  D5 .  F5 . | .  .  .  .  .  .  .  . | .  .  .  .  E5 .  .  . |
wind   | B3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | E4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |

ground | D2 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | A2 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
bowl   | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
zither | .  .  .  .  .  .  .  . | .  .  .  .  A5 .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reply  | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  D4 .  .  .  .  . | .  .  A3 .  .  .  .  . |
wind   | A4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
thrush | .  .  .  .  D7 .  .  . | .  .  .  .  .  .  .  . | D7 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
drop   | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | A5 .  .  .  .  A5 .  . |

ground | B2 .  .  .  .  .  .  . | F2 .  .  .  .  .  .  . | E2 .  .  .  .  .  .  . | A2 .  .  .  .  .  .  . |
ripple | .  F3 B3 D4 F4 D4 B3 . | .  F3 A3 D4 F4 D4 A3 . | .  E3 B3 E4 F4 E4 B3 . | .  E3 A3 D4 E4 .  .  . |
zither | .  .  .  .  .  .  .  . | F5 .  .  .  .  .  E5 . | B4 .  .  .  .  .  .  . | .  .  .  .  D5 .  E5 . |
wind   | B3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | E4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |

ground | D2 .  .  .  .  .  .  . | B2 .  .  .  .  .  .  . | E2 .  .  .  .  .  .  . | A2 .  .  .  .  .  .  . |
ripple | .  A3 D4 F4 A4 F4 D4 . | .  F3 B3 D4 F4 D4 B3 . | .  B3 E4 A4 B4 A4 E4 . | .  A3 E4 A4 .  .  .  . |
zither | .  .  .  .  A5 .  .  . | B5 .  .  A5 .  .  F5 . | E5 .  .  .  .  .  .  . | .  .  .  .  A4 .  B4 . |
pulled | F5 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
wind   | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | B3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |

ground | D2 .  .  .  .  .  .  . | F2 .  .  .  D3 .  .  . | B2 .  .  .  F3 .  .  . | A2 .  .  .  .  .  .  . |
ripple | .  A3 D4 F4 A4 F4 D4 . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
zither | D5 .  .  .  .  .  .  . | .  .  .  .  F5 .  E5 . | D5 .  .  .  A4 .  .  . | .  .  .  .  .  .  .  . |
reply  | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  F4 .  E4 .  .  . |
wind   | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | F4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |

ground | E2 .  .  .  B2 .  .  . | E3 .  .  .  .  .  .  . | A2 .  .  .  E3 .  .  . | .  .  .  .  .  .  .  . |
bowl   | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | A3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
zither | E5 .  .  .  .  .  .  . | .  .  .  .  B4 .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reply  | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  A4 .  .  . | E4 .  .  .  .  .  .  . |
wind   | E4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | A4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
robin  | .  .  .  .  .  .  .  . | .  .  A7 .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
drop   | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  A5 .  .  .  . |

ground | D2 .  .  .  A2 .  .  . | D2 .  .  .  .  .  .  . | B2 .  .  .  .  .  .  . | B2 .  .  .  F3 .  .  . |
zither | D5 .  .  F5 .  A5 .  . | F5 .  .  .  .  .  .  . | E5 .  .  F5 .  D5 .  . | B4 .  .  .  .  .  .  . |
reply  | .  .  .  .  .  .  .  . | D4 .  .  F4 .  A4 .  . | F4 .  .  .  .  .  .  . | E4 .  .  F4 .  D4 .  . |
wind   | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | B3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |

ground | E2 .  .  .  B2 .  .  . | F2 .  .  .  D3 .  .  . | A2 .  .  .  E3 .  .  . | A2 .  .  .  .  .  .  . |
zither | .  .  .  .  A4 .  B4 . | D5 .  .  .  .  .  .  . | .  .  .  .  F5 .  E5 . | .  .  .  .  .  .  .  . |
reply  | B3 .  .  .  .  .  .  . | .  .  .  .  F4 .  .  . | A4 .  .  .  .  .  .  . | .  .  E4 .  .  A3 .  . |
wind   | E4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | A3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |

ground | D2 .  .  .  .  .  .  . | D2 .  A2 .  .  .  .  . | B2 .  F3 .  .  .  .  . | B2 .  .  .  .  .  .  . |
reply  | A3 .  .  D4 .  E4 .  . | F4 .  .  .  .  .  E4 . | B3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
zither | .  .  .  .  .  .  .  . | .  .  .  .  A5 .  .  . | .  .  .  .  F5 .  D5 . | .  .  .  .  .  .  .  . |
wind   | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | F4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
thrush | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  D7 .  .  .  .  . |

ground | D2 .  A2 .  D3 .  .  . | F2 .  D3 .  .  .  .  . | E2 .  B2 .  .  .  .  . | A2 .  E3 .  .  .  .  . |
zither | A4 .  .  D5 .  E5 .  . | .  .  .  .  .  .  .  . | E5 .  .  D5 .  B4 .  . | A4 .  .  .  .  .  .  . |
pulled | .  .  .  .  .  .  .  . | F5 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reply  | .  .  .  .  .  .  .  . | .  .  .  .  A4 .  F4 . | .  .  .  .  .  .  .  . | .  .  .  .  F4 .  E4 . |
wind   | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | E4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |

ground | D2 .  .  .  A2 .  .  . | D3 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
bowl   | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | D4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
zither | D5 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
reply  | .  .  .  .  .  .  D4 . | .  .  .  .  A3 .  .  . | .  .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
wind   | A4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . | F4 .  .  .  .  .  .  . | .  .  .  .  .  .  .  . |
cuckoo | .  .  .  .  .  .  .  . | .  .  .  .  .  .  F5 . | .  .  .  .  .  .  .  . | .  .  F5 .  .  .  .  . |
)";

struct Note
{
    std::string voice, name;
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
                piece.notes.push_back({voice, name, at});
            at += Quaver;
        }
        piece.seconds = at;
    }
    return piece;
}

struct Player
{
    std::string voice;
    Tone (*play)(double hertz, double force, Chance& chance);
    double volume, side;
    double far; // how much of it comes back from the garden walls
};

static const std::vector<Player> Players{
    {"zither", [](double hertz, double force, Chance&) { return String(hertz, force); }, 0.5, 0.3, 0.3},
    {"pulled", [](double hertz, double force, Chance&) { return PulledUp(String(hertz, force), 2); }, 0.5,
     0.3, 0.3},
    {"reply", [](double hertz, double force, Chance&) { return String(hertz, force - 0.2); }, 0.5, -0.3, 0.3},
    {"ripple", [](double hertz, double force, Chance&) { return String(hertz, force - 0.3); }, 0.2, -0.1,
     0.35},
    {"ground", [](double hertz, double force, Chance&) { return String(hertz, force - 0.1); }, 0.45, 0, 0.15},
    {"bowl", [](double hertz, double, Chance&) { return Bowl(hertz); }, 0.2, 0.1, 0.3},
    {"drop", [](double hertz, double, Chance&) { return Drop(hertz / 2, hertz); }, 0.05, -0.6, 1},
    {"thrush", [](double hertz, double, Chance&) { return Thrush(hertz); }, 0.024, 0.7, 4},
    {"robin", [](double hertz, double, Chance&) { return Robin(hertz); }, 0.02, -0.8, 4},
    {"cuckoo", [](double hertz, double, Chance&) { return Cuckoo(hertz); }, 0.024, 0.4, 4},
    {"wind", [](double hertz, double, Chance& chance) { return Wind(hertz, 36 * Quaver, chance); }, 0.16,
     -0.8, 0},
    {"wind", [](double hertz, double, Chance& chance) { return Wind(hertz, 36 * Quaver, chance); }, 0.16, 0.8,
     0},
};

Sound Music()
{
    Piece piece = Read(Score);
    Chance chance;
    Sound near, far;
    for (Note& note : piece.notes)
        for (const Player& player : Players)
            if (player.voice == note.voice)
            {
                bool isSoft = std::islower(note.name[0]);
                note.name[0] = std::toupper(note.name[0]);
                double force = (isSoft ? 0.4 : 0.65) + 0.1 * chance();
                double at = note.at + 0.02 * (1 + chance()); // no hand is a clock
                Tone tone = player.play(Hertz(note.name), force, chance);
                near.Add(tone, at, player.volume * (0.4 + force), player.side);
                far.Add(tone, at, player.far * player.volume * (0.4 + force), player.side);
            }
    near.Add(Echoes(far, 2.6));
    near.LoopAt(piece.seconds);
    near.PeakAt(-21);
    return near;
}

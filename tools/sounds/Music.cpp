/*
 * Composes a looping piece of music from a score written as text. Read turns the score into a flat
 * list of notes with start times and lengths in seconds, and Music renders them one after another.
 * The voice at the start of a score line selects a Player, which supplies the instrument, the
 * place in the stereo field and the share of reverb. The tones add up in a dry mix and in a second
 * one that feeds the reverb; the two are joined before the loop is closed and the level set. A new
 * voice therefore needs both a line in the score and an entry in Players.
 */
#include "Music.h"
#include "Instruments.h"
#include <cmath>
#include <map>
#include <numbers>
#include <sstream>
#include <stdexcept>

constexpr double EighthNote = 30.0 / 70; // seconds per eighth note, at 70 BPM

// Each block has four bars, with one column per eighth note. Lowercase notes are played softly. Plucked and
// struck notes ring until they fade, also from the end of the loop into its beginning. Notes of "flute" and
// "ground" last until the next entry; "-" is a rest.
static const char* const Score = R"(
Mist
ground | D2 .  .  .  .  .  .  .  | .  .  .  .  a2 .  .  .  | D2 .  .  .  .  .  .  .  | .  .  .  .  a2 .  .  .  |
reply  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  a3 .  .  .  d4 .  | e4 .  .  .  .  .  .  .  |
glass  | .  .  .  .  .  .  .  .  | .  .  a5 .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
drop   | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  a5 .  .  |
wind   | D4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | A4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
reeds  | .  .  .  .  .  .  .  .  | A3 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |

First light
ground | D3 .  .  .  .  .  .  .  | B2 .  .  .  .  .  .  .  | G2 .  .  .  .  .  .  .  | A2 .  .  .  .  .  .  .  |
ripple | .  .  A3 .  .  .  D4 .  | .  .  F3 .  .  .  .  .  | .  .  D3 .  A3 .  B3 .  | .  .  .  .  .  .  .  .  |
zither | F5 .  .  E5 B4 .  .  .  | .  .  A4 .  B4 .  D5 .  | E5 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
reply  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  e4 .  .  d4 a3 .  |
reeds  | .  .  .  .  .  .  .  .  | D4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |

ground | B2 .  .  .  .  .  .  .  | G2 .  .  .  .  .  .  .  | E2 .  .  .  .  .  .  .  | A2 .  .  .  .  .  e3 .  |
ripple | .  .  F3 .  .  .  A3 .  | .  .  B3 .  .  .  .  .  | .  .  G3 .  B3 .  .  .  | .  .  E3 .  A3 .  D4 .  |
zither | F5 .  .  E5 B4 .  .  .  | .  .  D5 .  E5 .  A5 .  | .  .  .  .  .  .  E5 .  | B4 .  .  .  .  .  .  .  |
pulled | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | F5 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
wind   | .  .  .  .  .  .  .  .  | E4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |

ground | G2 .  .  .  .  .  .  .  | D3 .  .  .  .  .  .  .  | B2 .  .  .  .  .  .  .  | F2 .  .  .  .  .  .  .  |
ripple | .  .  B3 .  .  .  D4 .  | .  .  A3 .  .  .  .  .  | .  .  F3 .  .  .  D4 .  | .  .  A3 .  .  .  .  .  |
zither | B5 .  .  A5 F5 .  .  .  | .  .  E5 .  F5 .  A5 .  | D5 .  .  E5 B4 .  .  .  | .  .  .  .  a4 .  d5 .  |
reeds  | .  .  .  .  .  .  .  .  | A4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |

ground | G2 .  .  .  .  .  .  .  | A2 .  .  .  .  .  .  .  | B2 .  .  .  .  .  .  .  | .  .  .  .  .  .  a2 .  |
ripple | .  .  D3 .  B3 .  .  .  | .  .  E3 .  D4 .  .  .  | .  .  F3 .  A3 .  D4 .  | .  .  .  .  .  .  .  .  |
zither | E5 .  .  F5 E5 .  B4 .  | A4 .  .  .  .  .  B4 .  | D5 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
reply  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  f4 .  .  e4 b3 .  |
robin  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  A7 .  .  .  | .  .  .  .  .  .  .  .  |
wind   | .  .  .  .  .  .  .  .  | D4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
reeds  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | F4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |

Water
ground | D2 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | D2 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
ripple | .  .  A3 D4 E4 A4 .  .  | .  .  B3 D4 G4 B4 .  .  | .  .  A3 D4 E4 A4 E4 .  | .  .  B3 D4 G4 .  .  .  |
glass  | .  .  .  .  .  .  .  e6 | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  d6 .  |
drop   | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  b5 | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
wind   | A4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | B3 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
reeds  | .  .  .  .  .  .  .  .  | D4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |

Reeds
ground | G2 .  .  .  .  .  .  .  | F2 .  .  .  .  .  .  .  | E2 .  .  .  .  .  .  .  | B2 .  .  .  .  .  .  .  |
ripple | .  D3 B3 .  D4 .  B3 .  | .  D3 A3 .  D4 .  A3 .  | .  D3 G3 .  B3 .  G3 .  | .  .  A3 .  .  .  .  .  |
reply  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  f4 .  .  e4 |
flute  | G4 .  .  A4 D5 .  .  .  | -  .  E5 .  D5 .  A4 .  | B4 .  .  .  .  .  .  -  | .  .  .  .  .  .  .  .  |
reeds  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | B3 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |

ground | G2 .  .  .  .  .  .  .  | E2 .  .  .  .  .  .  .  | A2 .  .  .  .  .  .  .  | a2 .  .  .  .  .  .  .  |
ripple | .  D3 B3 .  D4 .  B3 .  | .  D3 G3 .  B3 .  .  .  | .  E3 A3 .  D4 .  A3 .  | .  E3 B3 .  .  .  .  .  |
reply  | b3 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  d4 .  b3 .  |
flute  | G4 .  .  A4 D5 .  .  .  | -  .  E5 .  G5 .  E5 .  | D5 .  .  .  .  .  B4 .  | A4 .  .  .  .  -  .  .  |
wind   | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | D4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |

ground | F2 .  .  .  .  .  .  .  | G2 .  .  .  .  .  .  .  | E2 .  .  .  .  .  .  .  | F2 .  .  .  .  .  .  .  |
ripple | .  D3 A3 .  D4 .  A3 .  | .  D3 B3 .  .  .  .  .  | .  B2 G3 .  B3 .  D4 .  | .  D3 A3 .  D4 .  .  .  |
zither | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  a5 .  .  e5 f5 .  |
flute  | E5 .  .  D5 A4 .  .  .  | -  .  G4 .  A4 .  B4 .  | D5 .  .  .  .  .  .  .  | -  .  .  .  .  .  .  .  |
reeds  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | D4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |

ground | G2 .  .  .  .  .  .  .  | B2 .  .  .  .  .  .  .  | A2 .  .  .  .  .  .  .  | a2 .  .  .  .  .  .  .  |
ripple | .  D3 B3 .  D4 .  .  .  | .  F3 A3 .  D4 .  .  .  | .  E3 A3 .  D4 .  E4 .  | .  E3 A3 .  C4 .  e4 .  |
flute  | E5 .  .  D5 B4 .  .  .  | -  .  A4 .  B4 .  D5 .  | E5 .  .  .  .  .  .  .  | .  .  -  .  .  .  .  .  |
wind   | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | E4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |

Stillness
ground | D2 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  a2 .  .  .  | .  .  .  .  .  .  .  .  |
bowl   | D4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
drop   | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  a5 | .  .  e5 .  .  .  .  .  |
thrush | .  .  .  .  .  .  .  .  | .  .  .  .  D7 .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
wind   | D4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | A4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
reeds  | .  .  .  .  .  .  .  .  | A3 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |

Sun on the water
ground | B2 .  .  .  .  .  .  .  | G2 .  .  .  .  .  .  .  | D3 .  .  .  .  .  .  .  | A2 .  .  .  .  .  .  .  |
canes  | b3 .  .  f4 .  .  a4 .  | b3 .  .  d4 .  .  a4 .  | a3 .  .  d4 .  .  f4 .  | a3 .  .  e4 .  .  b3 .  |
zither | F5 .  .  .  E5 .  D5 .  | B4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
reply  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | A4 .  .  .  F4 .  E4 .  | D4 .  .  .  .  .  .  .  |

ground | B2 .  .  .  .  .  .  .  | G2 .  .  .  .  .  .  .  | D3 .  .  .  .  .  .  .  | E2 .  .  .  .  .  .  .  |
ripple | .  .  D4 .  .  D4 .  .  | .  .  D4 .  .  B3 .  .  | .  .  F4 .  .  .  .  .  | .  .  B3 .  .  B3 .  .  |
canes  | B3 .  .  F4 .  .  A4 .  | B3 .  .  D4 .  .  A4 .  | A3 .  .  D4 .  .  .  .  | B3 .  .  D4 .  .  G4 .  |
zither | F5 .  .  .  A5 .  B5 .  | A5 .  .  .  .  .  E5 .  | F5 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
reply  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  A4 .  F4 .  | E4 .  .  .  .  .  .  .  |
reeds  | .  .  .  .  .  .  .  .  | D4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |

ground | G2 .  .  D3 .  .  .  .  | A2 .  .  E3 .  .  .  .  | B2 .  .  .  .  .  .  .  | A2 .  .  .  .  .  .  .  |
ripple | .  .  D4 .  .  B3 .  .  | .  .  E4 .  .  B3 .  .  | .  .  D4 .  .  F4 .  .  | .  .  .  .  .  .  .  .  |
canes  | B3 .  .  D4 .  .  A4 .  | B3 .  .  E4 .  .  A4 .  | b3 .  .  f4 .  .  a4 .  | a3 .  .  d4 .  .  .  .  |
zither | D5 .  .  E5 .  .  A5 .  | B5 .  .  A5 .  .  E5 .  | F5 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
reply  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  b3 .  d4 .  |
flute  | D4 .  .  E4 .  .  A4 .  | B4 .  .  A4 .  .  E4 .  | F4 .  .  .  .  .  .  .  | -  .  .  .  .  .  .  .  |
glass  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  f6 .  .  e6 | b5 .  .  .  .  .  .  .  |
wind   | .  .  .  .  .  .  .  .  | A4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |

First light, lower
ground | D3 .  .  .  .  .  .  .  | B2 .  .  .  .  .  .  .  | G2 .  .  .  .  .  .  .  | A2 .  .  .  .  .  .  .  |
ripple | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  E3 .  B3 .  .  .  |
zither | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  d5 .  |
reply  | F4 .  .  E4 B3 .  .  .  | .  .  A3 .  B3 .  D4 .  | E4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
flute  | .  .  .  .  a4 .  .  .  | .  .  .  .  .  .  -  .  | .  .  .  .  b4 .  .  .  | a4 .  .  .  .  .  -  .  |
reeds  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | D4 .  .  .  .  .  .  .  |

ground | D3 .  .  .  .  .  .  .  | G2 .  .  .  .  .  .  .  | E2 .  .  .  .  .  .  .  | B2 .  .  .  .  .  .  .  |
ripple | .  .  F3 .  A3 .  .  .  | .  .  B3 .  .  .  .  .  | .  .  G3 .  .  .  B3 .  | .  .  F3 .  A3 .  D4 .  |
zither | F5 .  .  E5 B4 .  .  .  | .  .  D5 .  E5 .  A5 .  | .  .  .  .  .  .  E5 .  | B4 .  .  .  .  .  .  .  |
pulled | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | F5 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
reply  | .  .  .  .  .  .  a4 .  | g4 .  .  .  .  .  .  .  | .  .  .  .  d4 .  .  .  | .  .  .  .  .  .  .  .  |

ground | G2 .  .  .  .  .  .  .  | A2 .  .  .  .  .  .  .  | D2 .  .  .  A2 .  .  .  | d3 .  .  .  .  .  .  .  |
ripple | .  .  D3 .  B3 .  D4 .  | .  .  E3 .  D4 .  .  .  | .  .  .  .  .  D4 .  F4 | .  .  .  .  .  .  .  .  |
zither | E5 .  .  F5 A5 .  F5 .  | E5 .  .  .  .  .  B4 .  | D5 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
flute  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  a4 .  .  .  .  .  | .  .  .  -  .  .  .  .  |
wind   | .  .  .  .  .  .  .  .  | A4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |

Mist
ground | .  .  .  .  .  .  .  .  | G2 .  .  .  .  .  .  .  | D2 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
zither | .  .  .  .  f5 .  .  e5 | b4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
reply  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  d4 .  | a3 .  .  .  .  .  .  .  | .  .  e4 .  .  .  .  .  |
thrush | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  A6 .  .  .  | .  .  .  .  .  .  .  .  |
wind   | D4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
reeds  | .  .  .  .  .  .  .  .  | A4 .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  | .  .  .  .  .  .  .  .  |
)";

// One sounding entry of the score. Rests and dots leave no Note behind; they show up as gaps in
// time and as longer durations.
struct Note
{
    // The voice must be a key of Players. The name keeps its case, as in "a2", which does not
    // affect the pitch because Hertz converts the letter to upper case.
    std::string voice, name;
    // Lowers the base force from 0.65 to 0.4 in Music, which makes the note quieter and, on
    // plucked strings, duller as well.
    bool isSoft;
    // Both are exact multiples of the eighth note; Music adds the human inaccuracy later. The
    // duration runs to the next entry or rest on the same line, or to the end of the block. It is
    // filled in for every voice, but only "ground" and "flute" use it.
    double at, duration; // seconds
};

// The parsed score, independent of how its voices sound.
struct Piece
{
    // In the order of the score's lines, not in order of time: a block's whole "ground" line comes
    // before its next voice. Mixing does not mind, but the random numbers in Music are drawn in
    // this order, so an inserted note changes the small variations of the notes after it.
    std::vector<Note> notes;
    // The end of the last block read so far, and finally the length of the loop.
    double seconds = 0;
};

// Parses the score. A title or an empty line starts the next block.
static Piece Read(const std::string& score)
{
    Piece piece;
    // Start time of the current block. Its lines all begin here, which is what makes the voices
    // play together.
    double block = 0;
    std::istringstream lines(score);
    for (std::string line; std::getline(lines, line);)
    {
        // A bar line is the only thing that tells music from a title, so a title must not contain
        // "|". Several such lines in a row, like an empty line followed by a title, do no harm,
        // since the end of the piece does not move between them.
        if (line.find('|') == line.npos)
        {
            block = piece.seconds;
            continue;
        }
        // Splits at white space, so the neat columns of the score are for the reader only. What
        // counts is the number of entries, and two notes written without a space between them
        // would take up a single column.
        std::istringstream places(line);
        std::string voice;
        places >> voice;
        double at = block;
        // Starts as false on each line, so a note does not last into the next block and leading
        // dots have no note to extend.
        bool sounds = false;
        for (std::string name; places >> name;)
        {
            // Bar lines take no time, and their position is not checked.
            if (name == "|")
                continue;
            // A note turns the sound on, "-" turns it off, and "." leaves it as it was. In "D5 . .
            // . | - . E5" the D5 lasts four columns, and the dot after the rest stays silent.
            if (name != ".")
                sounds = name != "-";
            // True just for notes: a dot fails the first test and a rest the second. In ASCII,
            // lowercase letters come after uppercase ones, so 'a' and above means soft. The
            // duration starts at 0 because the next statement adds the note's own column.
            if (name != "." && sounds)
                piece.notes.push_back({voice, name, name[0] >= 'a', at, 0});
            // The last note in the list belongs to this line, because a line is read to its end
            // before another voice begins, and sounds is true only after a note was added here.
            if (sounds)
                piece.notes.back().duration += EighthNote;
            // Rests and silent dots take up time too.
            at += EighthNote;
        }
        // The first line of a block sets its length and the others must match it; the piece
        // reaches beyond the block's start only once such a line was read. Comparing doubles
        // exactly works here, since equal lines add the same number to the same start equally
        // often. If the first line is the wrong one, the message names the second.
        if (piece.seconds > block && at != piece.seconds)
            throw std::runtime_error(voice + ": not as long as the line above");
        piece.seconds = at;
    }
    return piece;
}

// How a voice of the score sounds.
struct Player
{
    // The volume is the balance between the voices. Music scales it by 0.4 plus the force of the
    // note, a factor between about 0.64 and 1.21.
    double volume, pan; // see Sound::Add
    double reverb;      // reverb level, relative to the volume
    Tone (*play)(const Note& note, double force);
};

// The lambdas must not capture anything, since Player holds a plain function pointer. "pulled"
// shares the mix settings of "zither" to pass for the same string: its F5, an F sharp, starts two
// semitones lower on E and slides up. "ground" is muted when its duration ends, so that low
// strings do not blur into the next harmony. "wind" and "reeds" ignore the duration and last 36
// eighth notes, four more than a block, so their slow fades overlap. The birds have a tiny volume
// but four times as much reverb, which makes them seem far away.
static const std::map<std::string, Player> Players{
    {"zither", {0.5, 0.15, 0.3, [](auto& note, double force) { return String(note.name, force); }}},
    {"pulled",
     {0.5, 0.15, 0.3, [](auto& note, double force) { return PitchBend(String(note.name, force), 2); }}},
    {"reply", {0.5, -0.35, 0.3, [](auto& note, double force) { return Lute(note.name, force); }}},
    {"ripple", {0.2, -0.1, 0.35, [](auto& note, double force) { return String(note.name, force - 0.3); }}},
    {"ground",
     {0.38, 0, 0.15,
      [](auto& note, double force) { return Damped(String(note.name, force - 0.1), note.duration); }}},
    {"canes", {0.34, 0.4, 0.4, [](auto& note, double) { return Canes(note.name); }}},
    {"flute", {0.19, -0.2, 0.25, [](auto& note, double) { return Flute(note.name, note.duration); }}},
    {"glass", {0.12, 0.45, 1.5, [](auto& note, double) { return Glass(note.name); }}},
    {"bowl", {0.4, 0.1, 0.3, [](auto& note, double) { return Bowl(note.name); }}},
    {"drop", {0.2, -0.6, 1, [](auto& note, double) { return Drop("D4", note.name); }}},
    {"thrush", {0.025, 0.7, 4, [](auto& note, double) { return Bird(note.name, 0.2); }}},
    {"robin", {0.02, -0.8, 4, [](auto& note, double) { return Bird(note.name, 0.1); }}},
    {"wind", {0.1, -0.5, 0.2, [](auto& note, double) { return Wind(note.name, 36 * EighthNote); }}},
    {"reeds", {0.1, 0.5, 0.2, [](auto& note, double) { return Wind(note.name, 36 * EighthNote); }}},
};

// The result is the same in every run if nothing else has called Bird before, whose random
// generator lives on between calls.
Sound Music()
{
    Piece piece = Read(Score);
    Sound mix, reverb;
    Chance chance;
    for (const Note& note : piece.notes)
    {
        // Humanizes the performance: timing and loudness vary over four bars, and a little at random.
        double phase = 2 * std::numbers::pi * note.at / (32 * EighthNote);
        // The swing is the same for notes in the same column and repeats with each block: nothing
        // at its start, 0.15 seconds late after one bar, as much early after three. The random
        // part delays by 0 to 0.03 seconds, which spreads chords slightly. As it does not go below
        // zero, the first note cannot start before the beginning of the sound.
        double at = note.at + 0.15 * std::sin(phase) + 0.015 * (1 + chance());
        // Weakest at the start of a block and strongest in its middle. Normal notes range from
        // 0.49 to 0.81 and soft ones from 0.24 to 0.56, so a strong soft note can exceed a weak
        // normal one.
        double force = (note.isSoft ? 0.4 : 0.65) - 0.08 * std::cos(phase) + 0.08 * chance();

        // Throws std::out_of_range if the score names a voice that has no player.
        const Player& player = Players.at(note.voice);
        double volume = player.volume * (0.4 + force);
        // Rendered once for both mixes. A second call would not only cost time: Bird would sing a
        // different song, and the reverb would no longer match the dry sound.
        Tone tone = player.play(note, force);
        mix.Add(tone, at, volume, player.pan);
        // Uses the same time and pan as the dry tone. Levels above 1, as for "glass" and the
        // birds, send more into the reverb than is heard directly.
        reverb.Add(tone, at, volume * player.reverb, player.pan);
    }
    // The reverb must be in the mix before the loop is closed, so that its tail is part of what
    // rings on into the beginning.
    mix.Add(Reverb(reverb, 2.6));
    // Takes the length of the score, not of the mix, which is longer: the last "reeds" note starts
    // in the second bar of the final block and ends 12 eighth notes after it.
    mix.MakeLoop(piece.seconds);
    // Comes last, because both the reverb and the overlap at the seam can change the peak.
    mix.NormalizePeak(-6);
    return mix;
}

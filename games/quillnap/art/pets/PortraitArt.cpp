/*
 * Stores the letter portraits of pets as rows of text and cuts one of them out by name. The
 * pictures stand in bands of up to seven, side by side, so a single text row carries one line of
 * each picture in its band. Find searches the bands for the name, and the position of the match
 * tells it which columns to slice from the sixteen rows. The table is constant, and a result holds
 * views into its string literals, so nothing is allocated for the letters and a portrait stays
 * valid for as long as the program runs.
 */
#include "games/quillnap/art/pets/PortraitArt.h"

#include <array>

namespace Zuvo::Games::Quillnap::PetModels
{

namespace
{

// The number of name slots in a band, and the bound of the inner search loop. A full row is
// therefore 7 pictures of 16 letters with 6 spaces between them, 118 characters. The last band
// draws six pictures, so its rows end after 6 × 16 + 5 = 101 characters. Lowering this number
// stops the bands with seven names from compiling. Raising it compiles, but the existing bands
// then have slots without a name or a picture. Adding a band needs no change here, because Bands
// takes its size from its initialiser.
constexpr int PerBand = 7;

/// Pictures side by side, each under its name: a species, or what several species share.
struct Band
{
    // The position in this list is the link to the drawing: the name at index i belongs to the
    // i-th picture from the left in Rows. Swapping two names without swapping their columns gives
    // each pet the other's face, and the compiler can't notice. Names with a dot, such as
    // "swamp.bogtoad", stand for one species, and names without one, such as "Reptile", for a
    // shared picture. Both sorts are searched in the same way, so a name must be unique over all
    // the bands; of two equal ones the later could never be found.
    std::array<std::string_view, PerBand> Names;
    // Row r holds line r, counted from the top, of each picture in the band. Picture i fills
    // columns 17i to 17i + 15, and the column after it is a space that belongs to no picture: the
    // first covers 0 to 15, the second 17 to 32, the seventh 102 to 117. One letter too many or
    // too few in a row shifts that line of all the pictures to its right. The compiler rejects
    // more than sixteen rows, but it checks neither the length of a row nor whether rows are
    // absent, which would leave empty views.
    std::array<std::string_view, PortraitArt::Side> Rows;
};

// clang-format off
constexpr Band Bands[] = {
    {{"Bird", "Small", "Hoofed", "Big", "Reptile", "Bug", "Spirit"},
     {
         "................ ................ ................ ................ ................ ................ ................",
         "......BBBB...... ...BB......BB... ..........D.D... ..BB........BB.. ................ ...A........A... ......AAAA......",
         ".....BBBBBB..... ...BAB....BAB... ..........BBB... .BBBB......BBBB. ...WE......WE... ....D......D.... .....ABBBBA.....",
         "....BBWEBBBB.... ...BAB....BAB... .........BBEB... .BBBBBBBBBBBBBB. ..BBBB....BBBB.. .....DDDDDD..... ....ABBBBBBA....",
         "....BBEEBBBOOO.. ...BBBBBBBBBB... .........BBBLL.. .BBBBBBBBBBBBBB. ..BBBBBBBBBBBB.. ....DDWDDWDD.... ....BBEBBEBB....",
         "....BBBBBBBOO... ..BBBBBBBBBBBB.. ..BBBBBBBBBBB... BBBEWBBBBBBEWBBB .BBBBBBBBBBBBBB. ....DDDDDDDD.... ....BBEBBEBB....",
         "...DBBBBBBBB.... ..BBEWBBBBEWBB.. .BBBBBBBBBBBB... BBBEEBBBBBBEEBBB .BBBBBBBBBBBBBB. ..AAABBBBBBAAA.. ....BBBBBBBB....",
         "..DDBBLLLLBB.... ..BBEEBBBBEEBB.. .BBBBBBBBBBB.... BBBBBBLLLLBBBBBB .BBDDDDDDDDDDBB. .AAAABBBBBBAAAA. ....BBBLLBBB....",
         "..DDBBLLLLBBB... ..BBBBBEEBBBBB.. .BBBBBBBBBBB.... BBBBBLLEELLBBBBB .BBBBBBBBBBBBBB. .AAAABBDDBBAAAA. ....BBBBBBBB....",
         "...DBBLLLLBBB... ..BBBBLLLLBBBB.. .BLLLLLLLLLB.... BBBBBLLLLLLBBBBB .BAAAAAAAAAAAAB. ..AAABBDDBBAAA.. .....BBBBBB.....",
         "....BBBBBBBB.... ...BBBBBBBBBB... ..BB.BB..BB.BB.. .BBBBBLLLLBBBBB. ..AAAAAAAAAAAA.. ....BBBDDBBB.... ......BBBB.A....",
         ".....BBBBBB..... ....BBBBBBBB.... ..BB.BB..BB.BB.. .BBBBBBBBBBBBBB. .BB.BB....BB.BB. ....BBBBBBBB.... .......BBBA.....",
         "......O..O...... ...BBLLLLLLBB... ..DD.DD..DD.DD.. ..BBBBBBBBBBBB.. BB...BB..BB...BB ...D.D....D.D... ........BA......",
         ".....OO..OO..... ...BBLLLLLLBB... ................ ..BBB..BB..BBB.. ................ ..D..D....D..D.. .......AA.......",
         "................ ...DD.DD.DD.DD.. ................ ..DDD..DD..DDD.. ................ ................ ......A.........",
         "................ ................ ................ ................ ................ ................ ................",
     }},
    {{"Fish", "Dragon", "Bat", "WingedSpirit", "Ray", "Robot", "Egg"},
     {
         "................ ................ ................ ................ ................ ................ ................",
         "................ ...........A.A.. ................ ......A..A...... ................ .......AA....... ................",
         ".........BBB.... ..........BBBB.. ......B..B...... ......L..L...... .......BB....... .......DD....... ......LLLL......",
         "........BBWEB... .........BBEBBB. ......BBBB...... ......BBBB...... ......BBBB...... .....BBBBBB..... .....LBBBBL.....",
         ".......BBBBBBB.. ....AAA..BBBBLL. .....BEBBEB..... .A...BBBBBB...A. .....BEBBEB..... .....BAAAAB..... ....LBBBBBBL....",
         ".......BBBBAAA.. ...BBBBB.BB..... D....BBBBBB....D AA..BBEBBEBB..AA ...BBBBBBBBBB... .....BBBBBB..... ....BBBBBBBB....",
         "......BBB....... ..BBAAABBBB..... DD..DBBBBBBD..DD AAA.BBEBBEBB.AAA .ABBBBBAABBBBBA. ...DDBBBBBBDD... ...BBBAABBBBB...",
         ".....BBB........ ..BB...BBB...... DDDDDBBBBBBDDDDD .AAABBBBBBBBAAA. AABBBBBBBBBBBBAA ..DDBBBAABBBDD.. ...BBAAAABBBB...",
         "....BBB......... ..BB............ .DDDDBBBBBBDDDD. ..AABBBLLBBBAA.. .ABBBBBAABBBBBA. ..BB.BBAABB.BB.. ...BBBAABBBBB...",
         "...BBB.......... ...BBB.......... ..DD.DBBBBD.DD.. ...ABBBBBBBBA... ...BBBBBBBBBB... ..BB.BBBBBB.BB.. ...BBBBBBBAAB...",
         "..BBBB.......... ....BBBBB...A... ...D..BBBB..D... .....BBBBBB..... .....BBBBBB..... ..DD.BBBBBB.DD.. ...BBBBBBAAAB...",
         "..BAAB.......... ......BBBBBBA... .......AA....... ......BBBB.A.... .......BB....... .....DDDDDD..... ...BBBBBBBAAB...",
         "...AAB.......... ........BBBA.... ................ .......BBBA..... .......DD....... .....BB..BB..... ....BBBBBBBB....",
         ".....BB......... ................ ................ ........BA...... ........D....... .....BB..BB..... .....BBBBBB.....",
         "................ ................ ................ .......AA....... ........DA...... ....DDD..DDD.... ................",
         "................ ................ ................ ................ ................ ................ ................",
     }},
    {{"rift.tidejelly", "lab.coilsnake", "lab.chompy", "lab.prototype", "extinct.dodo", "extinct.glyptodon", "rift.krakenling"},
     {
         "................ ................ ................ ................ ................ ................ ................",
         "................ ......BBBB...... ...AA......AA... ........A....... .....BBBB....... ................ ......BBBB......",
         ".....LLBBBB..... .....BBBBBB..... ...AAA.BB.AAA... ........D....... ....BBBBBB...... ................ .....BBABBB.....",
         "....LBBBBBBB.... ....BWEBBWEB.... ....BBBBBBBB.... .....BBBBBB..... ....BBWEBB...... ....AAAAAA...... ....BBBBBABB....",
         "...LBBBBBBBBB... ....BEEBBEEB.... ...BBBBBBBBBB... ....BLLBBBBB.... ....BBEEBAAAA... ..AADAADAADA.... ....BABBBBBB....",
         "...BBBBBBBBBB... ....BBBBBBBB.... ..BBWEBBBBWEBB.. ...BLBBBBBBBB... ....BBBBBAAAAA.. ..AAAAAAAAAAA... ....BBBBBBBB....",
         "..BBBWEBBWEBBB.. .....BBPPBB..... ..BBEEBBBBEEBB.. ...BBBEEEEBBB... ....BBBB..AAAA.. .ADAADAADAABBBB. ....BWEBBWEB....",
         "..BBBEEBBEEBBB.. ......BPB....... ..BPBBBBBBBBPB.. .D.BBEAWAAEBB.D. ...BBBBBB...AA.. .AAAAAAAAAABBWE. ....BEEBBEEB....",
         "..BBBBBBBBBBBB.. ....BBBBBBBB.... ..BBAAAAAAAABB.. .ADBBEAAAAEBBDA. ..BBBBBBBB...... .DAADAADAADBBEE. ....BBBBBBBB....",
         "..AAAAAAAAAAAA.. ...BBAABBAABB... ..BBAWWAAWWABB.. .DDDDDEEEEDDDDD. .LBDDBBLLBB..... .ABBBBBBBBBBBBB. ...BBBBDDBBBB...",
         "...A.L.AA.L.A... ....DDDDDDDD.... ..BBBWWBBWWBBB.. ...BBBBBBBBBB... .LBDDDBLLBB..... .AABBBBBBBBB.... ..BB.BB..BB.BB..",
         "...A.L.A..L.A... ..BBBBBBBBBBBB.. ...BBLLLLLLBB... ....BBBBBBBB.... .LBBDDBLLBB..... .AA.BB.BB.BB.... .BB..BB..BB..BB.",
         "..A..L.A...LA... .BBAABBAABBAABB. ....BBLLLLBB.... .....BBBBBB..... ...BBBBBBB...... ....DD.DD.DD.... .B..BB....BB..B.",
         "..A.L...A..L.A.. ..DDDDDDDDDDDD.. ....AA....AA.... .......AA....... ....O...O....... ................ .AA.B......B.AA.",
         "...A....A....A.. ................ ................ .......A........ ....OO..OO...... ................ ...AA......AA...",
         "................ ................ ................ ................ ................ ................ ................",
     }},
    {{"rift.starwhale", "blossom.koi", "blossom.papercrane", "temple.vinemonkey", "forest.songjay", "forest.hornhare", "forest.mosspanda"},
     {
         "................ ................ ................ ................ ................ ................ ................",
         "..........A.A... ................ ..A.........A... .......AA....... .BB............. ..BB.A....A.BB.. ..EE...AA...EE..",
         ".LL.LL.....A.... .......BBB...... ..AB.......BA... .....BBBAAB..... ..BBBBBB.....W.. ..BPBAA..AABPB.. .EEEE.AAAA.EEEE.",
         "..LLL......L.... ......BBBB...... ..BBB.....BBB... ....BBBBBBBB.... ...BBBBBB....WW. ..BPB.A..A.BPB.. .EEBBBBAABBBBEE.",
         "...L..LLLLLLL... .BB..BAABBBB.... ..DBBB...BBBB... ...BBBBBBBBBB... ....BBWEBB...W.. ...BPBA..ABPB... ..BBBBBBBBBBBB..",
         "...LLLLALLLLLL.. .BBBBAAABBAABB.. ..DDBBB.BBBBB... .LLBLLLBBLLLBLL. ....BBEEBBDD.W.. ...BBBBBBBBBB... .BBBBBBBBBBBBBB.",
         "...LLLLLLLLALLL. ..BBBBAABBAAWEB. ...DDBBBBBBB.... .LLBLWELLWELBLL. ....BAAAABDDD... ..BBBBBBBBBBBB.. .BBEEEBBBBEEEBB.",
         "...LLALLLLLLLLL. ...BBBBBBBBBEEB. ....DDBDBBB.AAA. .LLBLEELLEELBLL. ....EEEEEEB..... ..BBWEBBBBWEBB.. .BEEWEBBBBWEEEB.",
         "....LLLLALLWELL. ..BBBBBBAABBBBD. .A...DBDDB..BE.. ...BLLLLLLLLB... ..AABBLLLLBB.... ..BBEEBBBBEEBB.. .BEEEEBEEBEEEEB.",
         "....LLLLLLLEELL. .BBBBBBAAABBBB.. .BB..BBDDB.BB... ...BLLEEEELLB... ..DDABLLLLBB.... ..BBBBBEEBBBBB.. .BBEEBBEEBBEEBB.",
         ".....WWWWWWWWW.. .BB..BBBABBB.D.. ..BBBBBDDBBB.... ....BLLLLLLB.... ..AADBLLLLBB.... ..BBBBLLLLBBBB.. ..BBBBLLLLBBBB..",
         "......WWWWWWW... ......BB........ ...BBBBDDBB..... .....BBBBBB..... ..DDBBBBBBB..... ...BBBLLLLBBB... ..BBBBBBBBBBBB..",
         ".......LL....... .......BB....... ....BBBDDB...... ...AABBBBBBBB... .AA..BBBBB...... ....BBBBBBBB.... ..EEEEEEEEEEEE..",
         "........LL...... ................ ......BBB....... ...BBAAABBBBB... ......D..D...... ...BBLLLLLLBB... ..EEE.BBBB.EEE..",
         "................ ................ ................ ...BBBBBAAABB... .....DD..DD..... ...DD.DDDD.DD... ..EEE......EEE..",
         "................ ................ ................ ................ ................ ................ ................",
     }},
    {{"forest.twinklefox", "forest.crystalbear", "forest.elderstag", "forest.glimmercricket", "graveyard.tombcat", "graveyard.bonepup", "graveyard.candleowl"},
     {
         "................ ................ ................ ................ ................ ................ ................",
         "..B..........B.. ..BB...AA...BB.. .A.A........A.A. ...........D..D. ..L..........L.. ................ .......A........",
         "..BB...A....BB.. .BBBB.AWWA.BBBB. .A.AA.A..A.AA.A. ..........D..D.. ..LL........LL.. ..BB........BB.. .......WW.......",
         "..BAB.AAA..BAB.. .BBBBBAWWABBBBB. .AAA.AA..AA.AAA. ..........D.D... ..LAL......LAL.. .BBBBBBBBBBBBBB. ..AA...WW...AA..",
         "..BABB.A..BBAB.. .BBBBBBAABBBBBB. ...AAA.BB.AAA... .........BBBB... ..LLLLLAALLLLL.. .DBBBBBBBBBBBBD. ..BBBBBBBBBBBB..",
         "..BBBBBBBBBBBB.. .BBWEBBBBBBWEBB. .....ABBBBA..... ..LLLLL.BBWEB... ..LLLLAAAALLLL.. .DBBAAABBAAABBD. ..BBWWWBBWWWBB..",
         "..BBBBBBBBBBBB.. .BBEEBBBBBBEEBB. ..BB.BBBBBB.BB.. ..LLLLLLDBEEB... ..LLLLLAALLLLL.. .DBBAEABBAEABBD. ..BWWWWWWWWWWB..",
         "..BBWEBBBBWEBB.. .BBBBBLLLLBBBBB. ...BBBBBBBBBB... ...DLLLLDBBBB... ..LAALLLLLLAAL.. ...BAAABBAAAB... ..BWAEWWWWEAWB..",
         "..BBEEBBBBEEBB.. .BBBBLLEELLBBBB. ....BWEBBWEB.... ...BBBBBBDBB.... ..LAELLLLLLEAL.. ...BBBBEEBBBB... ..BWWWWOOWWWWB..",
         "..LLLBBBBBBLLL.. .BBBBLLLLLLBBBB. ....BEEBBEEB.... .AABBBBBBBB..... ..LLLLLPPLLLLL.. .WWBBBBBBBBBBWW. ..BBWWBOOBWWBB..",
         "...LLLBEEBLLL... .BBBBBLLLLBBBBB. .....BBBBBB..... .AAABBBBBD.D.... ...LLLLLLLLLL... .WWWWWWWWWWWWWW. ..DBBLLLLLLBBD..",
         "....LLLLLLLL.... .BBBBBBBBBBBBBB. .....BLLLLB..... .AAABBD.D...D... ....BBBBBBBB.... .WW.BBBBBBBB.WW. ..DDBLDLLDLBDD..",
         "..A..BBBBBB..A.. ..BBBBBBBBBBBB.. .....LLEELL..... .AA.BBD..D..D... ....LLLWWLLL.... ....DBDBBDBD.... ..DDBLLDDLLBDD..",
         ".AAABBLLLLBBAAA. ..AAA..BB..AAA.. .....DLLLLD..... ....B.D..D...... ...LLLLWWLLLL... ....BBDBBDBB.... ...DBBLLLLBBD...",
         "..A.BBLLLLBB.A.. ..AWA..DD..AWA.. ......DDDD...... ...BB.DD.DD..... ...LLLLLLLLLL... ....DD....DD.... .....OO..OO.....",
         "................ ................ ................ ................ ................ ................ ................",
     }},
    {{"graveyard.cryptraven", "graveyard.gravelord", "swamp.bogtoad", "swamp.wisplet", "swamp.mossgator", "swamp.hexheron", "swamp.mirehorse"},
     {
         "................ ................ ................ ................ ................ ................ ................",
         "................ ....L..LL..L.... .......P........ .......A........ ................ ....D........... ..........B.B...",
         ".....LLLLL...... ...LLL.LL.LLL... ....DDDDDDDD.... ......AA..A..... ................ ....DD.......... .........ABBB...",
         "....LLLLLLL..... ...LLLLLLLLLL... ..DDDDDDDDDDDD.. ...A.AAAA.AA.... ................ ...DDDD......... ........AABEBB..",
         "....LLLAALLOO... ..BBBBBBBBBBBB.. ..BBB......BBB.. ...AAABBBAAA.... ..A..A..A....... ...AAAA......... ........AABBBLL.",
         "....LLLAELLOOOO. .BBBBBBBBBBBBBB. ..BWEB....BWEB.. ....ABBBBBBA.... .DADDADDADBBB... .DDDDDDDD....... .......AABB.BLL.",
         "....BBLLLLLOO... .BBAAABBBBAAABB. ..BEEBBBBBBEEB.. ...ABBBBBBBBA... .BBBBBBBBBBWEB.. ...BBWEB........ .ABBBBBABBB.....",
         "...BBBBBBLL..... .BBAWABBBBAWABB. .BBBBBBBBBBBBBB. ...BBEEBBEEBB... .BBBBBBBBBBEEBB. ...BBEEBOOOOOO.. .ABBBBBBBBB.....",
         "..AALLLLLLLL.... .BBBBBLLLLBBBBB. .BBEEEEEEEEEEBB. ...BBEEBBEEBB... .BBBBBBBBBBBBBB. ...BBBBB........ .ABBBBBBBBB.....",
         ".LLAAALLLLLL.... .BBBBLLEELLBBBB. .BBBAAAAAAAABBB. ...BBBBBBBBBB... .B.BBBBBBBBWBWB. ....BB.......... .ADBBBDBBDB.....",
         ".LLLLAAALLLL.... .DBBBLLLLLLBBBD. .BBAAAAAAAAAABB. ....BBBWWBBB.... ...LLLLLLLLBBBB. ....BB.......... ..BBABB.BBABB...",
         ".LL.LLLLLLL..... .DDDBBBBBBBBDDD. ..BBAAAAAAAABB.. .....BBBBBB..... ...LLLLLLL...... ..AABBBBB....... ..BB.BB.BB.BB...",
         ".L...LLLLL...... .DDDDDBAABDDDDD. .BB.BB....BB.BB. ......AAAA...... ...BB..BB....... .AAABBBBBB...... ..DD.DD.DD.DD...",
         "......O..O...... .DDD.DBAABD.DDD. .B...BB..BB...B. ........AA...... ..BBB.BBB....... ..AABBBBB....... ..DD.DD.DD.DD...",
         ".....OO..OO..... .DDD..DDDD..DDD. ................ .........A...... ................ .....O.O........ ................",
         "................ ................ ................ ................ ................ ................ ................",
     }},
    {{"swamp.bogqueen", "manor.dustmouse", "manor.portraitcat", "manor.chandelierbat", "manor.armorhound", "manor.candelabra", "manor.phantomlord"},
     {
         "................ ................ ................ ................ ................ ................ ................",
         "..A...A..A...A.. ..BBB......BBB.. .AAAAAAAAAAAAAA. .....B....B..... ......AAAA...... .......AA....... .....DDDDDD.....",
         "..A.A.A..A.A.A.. .BPPPB....BPPPB. .AEEEEEEEEEEEEA. .....BBBBBB..... .....AAAA....... ..A...AAAA...A.. .....DDDDDD.....",
         "...LL.LLLL.LL... .BPPPBBBBBBPPPB. .AEBEEEEEEEEBEA. .....BABBAB..... ....LLLLLLLL.... ..AA..AAAA..AA.. .....AAAAAA.....",
         "...L.LLLLLL.L... .BPPPBBBBBBPPPB. .AEBBEEEEEEBBEA. .D...BBBBBB...D. ...LLLLLLLLLL... ..AA.AEAAEA.AA.. ...DDDDDDDDDD...",
         "....BBBBBBBB.... ..BBBBBBBBBBBB.. .AEBBBBBBBBBBEA. .DD.DBWBBWBD.DD. ..LLLLLLLLLLLL.. ..WW.AAAAAA.WW.. ....BBBBBBBB....",
         "...BBBBBBBBBB... ...BWEBBBBWEB... .AEBBBBBBBBBBEA. .DDDDBBBBBBDDDD. ..LEEEEEEEEEEL.. ..WW..AAAA..WW.. ...BBBBBBBOOB...",
         "...BWEBBBBWEB... ...BEEBBBBEEB... .AEBWEBBBBWEBEA. ..DDDDBBBBDDDD.. ..LEWWEEEEWWEL.. ..WW...WW...WW.. ...BAABBBOAAO...",
         "...BEEBBBBEEB... ...BBBBPPBBBB... .AEBEEBBBBEEBEA. ...D..BBBB..D... ..LLLLLDDLLLLL.. ..WW...WW...WW.. ...BAABBBOAAO...",
         "...BBBBPPBBBB... ....BBLLLLBB.... .AEBBBBPPBBBBEA. .......OO....... ..BBBBBBBBBBBB.. ..BB...WW...BB.. ...BBBBBBBOOB...",
         "...DDBBBBBBDD... ..AA.BBBBBB..... .AEEBBLLLLBBEEA. ...A...AA...A... ...BBBLEELBBB... ..BBB.BBBB.BBB.. ..ABBBEEEEBBOA..",
         "..DDDDDDDDDDDD.. .AAAABLLLLB..... .AEEEBBBBBBEEEA. ...W...WW...W... ...BBBLLLLBBB... ...BBBBBBBBBB... ..AABBBBBBBBAA..",
         "....BBBBBBBB.... .AAAODLLLLB..... .AEEBBBBBBBBEEA. ...W...WW...W... ....BBBBBBBB.... ......BBBB...... ..AAABBBBBBAAA..",
         "......AAAA...... ..AAABLLLLB.LL.. .AAAAAAAAAAAAAA. ...OOOOOOOOOO... ...LLDLLLLDLL... .......BB....... ..AA.BBBBB.AA...",
         "........AA...... .....BB..BBLL... ................ ......OOOO...... ...DDDDDDDDDD... .....BBBBBB..... ......BBB.......",
         "................ ................ ................ ................ ................ ................ ................",
     }},
    {{"hollow.spookling", "hollow.pumpkinpup", "hollow.witchcat", "hollow.scarecrow", "hollow.headlesshorse", "ghost.echo", "Hare"},
     {
         "................ ................ ................ ................ ................ ................ ................",
         "........AA.AA... .......AA....... ........AA...... ......OOOO...... ..........D..... ................ ...BB......BB...",
         ".....BBBBAAA.... .A.....AA.....A. .......AAA...... .....OOOOOO..... ........AAAAA... ....BBBBBBBB.... ...BPB....BPB...",
         "....BBBBBBBA.... .AAABBBBBBBBAAA. ......AAAAA..... ...OOOOOOOOOO... .......AAWAWAA.. ...BBBBBBBBBB... ...BPB....BPB...",
         "...BBBBBBBBBB... ..ABBDBBBBDBBA.. ......WWWWW..... ....AAAAAAAA.... .......AAAAAAA.. ..DBBBBBBBBBBD.. ...BPB....BPB...",
         "...BBEEBBEEBB... ..BBBDBBBBDBBB.. ....AAAAAAAAA... ....AWWAAWWA.... .......AAWWWAA.. .DDBBEEBBEEBBDD. ...BBBBBBBBBB...",
         "...BBEEBBEEBB... ..BBWBBBBBBWBB.. ..L...LLLL...L.. ....AAAAAAAA.... ........AAAAA... .DDBBEEBBEEBBDD. ..BBBBBBBBBBBB..",
         "...BBEEBBEEBB... ..BWWWBBBBWWWB.. ..LL.LLLLLL.LL.. ....AWAWWAWA.... .A.....AALL..... .DDBBBBBBBBBBDD. ..BBWEBBBBWEBB..",
         ".BBBBBBBBBBBBBB. ..BBBBBWWBBBBB.. ..LLLLLLLLLLLL.. .....AAAAAA..... .ALLLLLLLLL..... .DD.BBBEEBBB.DD. ..BBEEBBBBEEBB..",
         ".BBBBBBEEBBBBBB. ..BWWBBBBBBWWB.. ..LAALLLLLLAAL.. .O..BBBBBBBB..O. .ALLLDDLLLL..... ....BBLEELBB.... ..BPBBBPPBBBPB..",
         "...BBBBEEBBBB... ..BBWWWWWWWWBB.. ..LAELLLLLLEAL.. .OBBBBBBBBBBBBO. .ALLLLLLLLL..... ....BBLLLLBB.... ..BBBBLWWLBBBB..",
         "...BBBBBBBBBB... ...BBBWBBWBBB... ..LLLLLPPLLLLL.. .O..BBDBBBBB..O. ...LL.LL.LL..... .....BBBBBB..A.. ...BBBLLLLBBB...",
         "...BBBBBBBBBB... ....BBBBBBBB.... ...LLLLLLLLLL... ....BBBBBDBB.... ...LL.LL.LL..... ....BBBBBBBBAA.. ....BBBBBBBB....",
         "...BB.BBBB.BB... ...BBBBBBBBBB... ....LLBBBBLL.... ....DDDDDDDD.... ...LL.LL.LL..... .....BB.BBB.A... ...BBLLLLLLBB...",
         "...B...BB...B... ...AA.AAAA.AA... ....LLBBBBLL.... .......OO....... ...AA.AA.AA..... ......A..A...... ...DD.DDDD.DD...",
         "................ ................ ................ ................ ................ ................ ................",
     }},
    {{"Fox", "Owl", "Stag", "Turtle", "Steed", "Woolly"},
     {
         "................ ................ ................ ................ ................ ................",
         "..B..........B.. ................ .A.A........A.A. ................ .....B.....B.... .....LLLLLL.....",
         "..BB........BB.. ..AA........AA.. .A.AA......AA.A. ................ .....BB...BB.... ....LLLLLLLL....",
         "..BDB......BDB.. ..BAB......BAB.. .AAA.A....A.AAA. ....AAAAAA...... .....BBAAABB.... ...LLLLLLLLLL...",
         "..BDBB....BBDB.. ..BBBBBBBBBBBB.. ...AAA.BB.AAA... ...AAADDAAA..... .....BAAAABB.... ..DLLDDDDDDLLD..",
         "..BBBBBBBBBBBB.. ..BBWWWBBWWWBB.. .....ABBBBA..... ..ADDAAAADDA.... ....ABBAABBBB... .DDLDDDDDDDDLDD.",
         "..BBBBBBBBBBBB.. ..BWWWWWWWWWWB.. ..BB.BBBBBB.BB.. ..ADDAAAADDABBB. ...AABBBBBBBB... ..DDDWEDDWEDDD..",
         "..BBWEBBBBWEBB.. ..BWEEWWWWEEWB.. ...BBBBBBBBBB... .AAAAADDAAABWEB. ...AABWEBBWEB... ....DEEDDEED....",
         "..BBEEBBBBEEBB.. ..BWEEWOOWEEWB.. ....BWEBBWEB.... .ADDAADDAAABEEB. ..AAABEEBBEEB... ...LDDDDDDDDL...",
         "..WWWBBBBBBWWW.. ..BBWWBOOBWWBB.. ....BEEBBEEB.... .AAAAAAAAAABBBB. ..AA.BBBBBBBB... ..LLLDDPPDDLLL..",
         "...WWWBEEBWWW... ..DBBLLLLLLBBD.. .....BBBBBB..... .BBBBBBBBBBBBB.. ..AAA.BBBBBB.... ..LLLLDDDDLLLL..",
         "....WWWWWWWW.... ..DDBLALLALBDD.. .....BLLLLB..... ..BBBBBBBBBB.... ..AA..LLLLLL.... ..LALLLLLLLLAL..",
         ".....BBBBBB..A.. ..DDBLLAALLBDD.. .....LLEELL..... ..BBB....BBB.... ...AA.LELLEL.... ..LLLLLLLLLLLL..",
         "....BBWWWWBBAA.. ...DBBLLLLBBD... ......LLLL...... ..DD......DD.... ...A..LLLLLL.... ...LLLLAALLLL...",
         "....BBWWWWBBBA.. .....OO..OO..... .....BBBBBB..... ................ .......LLLL..... ....DD....DD....",
         "................ ................ ................ ................ ................ ................",
     }},
};
// clang-format on

}

// Looks a portrait up by its exact name: case counts, and there is no matching by prefix or part.
// The name is read during the call alone and the result keeps no reference to it, so a temporary
// string will do as the argument. Since the function reads constant data and writes to its own
// locals, calls from several threads don't disturb each other. Each call searches afresh and
// builds a new set of sixteen views, which is cheap, though a caller that draws the same pet often
// can just as well keep the result.
std::optional<PortraitArt> PortraitArt::Find(std::string_view name)
{
    // The search runs through the bands from the top and through each band's names from the left.
    // "Robot", for example, fails against the seven names of the first band and matches at index 5
    // of the second, the thirteenth comparison. With nine bands of seven slots, an unknown name
    // costs 63 comparisons. The index i is needed after the match as well, because it selects the
    // columns, so a search that yields the band alone would not be enough.
    for (const Band& band : Bands)
        for (int i = 0; i < PerBand; ++i)
            if (band.Names[i] == name)
            {
                // Begins as sixteen empty views, and the loop below replaces each of them. A slice
                // starts at i × (Side + 1), where the added one steps over the space between
                // pictures. "Reptile" has index 4 and starts at column 68, so its third row reads
                // "...WE......WE...". Without the added one it would start at 64, in the last
                // three columns of the picture before it. "Woolly", at index 5, takes columns 85
                // to 100 and ends exactly with its 101-character row. substr shortens a slice that
                // runs over the end of a row, but throws if the start lies beyond it.
                PortraitArt art;
                for (int row = 0; row < Side; ++row)
                    art.Rows[row] = band.Rows[row].substr(i * (Side + 1), Side);
                // Returns out of both loops at once, so the first match wins. Handing back a local
                // is fine here, since its views point to the literals in Bands and not to anything
                // on the stack. The views are not null-terminated: after a picture's sixteen
                // letters the memory goes on with the space and the next picture in the band. Code
                // that reads a row must therefore go by its size and must not pass its data
                // pointer on as a C string.
                return art;
            }
    // An unknown name is an ordinary outcome and not an error. There is no step from a species to
    // the picture it might share: "lake.turtle" is not in the table and ends here, although
    // "Turtle" is. A caller that wants the shared picture has to ask for it under its own name.
    // The empty optional also keeps "no portrait" apart from a portrait that is all background.
    return std::nullopt;
}

}

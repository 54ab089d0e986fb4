/*
 * Turns a number into a first name and a country. The names stand in a constexpr table of 40
 * countries with ten names each, which makes the 400 of Names::count. At picks a row by the
 * remainder of the number and a name in it by the quotient, then cuts that name out of the row's
 * text without copying. Since a name follows from its number alone, moving, adding or removing
 * rows renames people who are already somebody's friends.
 */
#include "cloud/simulated/Names.h"

#include <array>

namespace {

struct Origin {
  std::string_view country;
  // Parted by a comma and one space, which At relies on when it skips. A space alone parts
  // nothing, so "Ana Marija" is one name.
  std::string_view names;  // ten of them
};
// Neighbouring rows are neighbouring numbers, so their order decides which two names a seat gets:
// seat 0 in Person.cpp uses numbers 0 and 1, one from US and one from GB.
constexpr std::array origins{
    Origin{"US", "Abby, Brandon, Chloe, Dustin, Hailey, Logan, Madison, Tyler, Savannah, Wyatt"},
    Origin{"GB", "Alfie, Beatrix, Callum, Elspeth, Freddie, Gemma, Harriet, Nigel, Poppy, Rupert"},
    Origin{"DE", "Anke, Bastian, Friederike, Gesa, Holger, Jannik, Katrin, Lorenz, Sönke, Wiebke"},
    Origin{"FR", "Amélie, Baptiste, Camille, Étienne, Fabien, Guillaume, Margaux, Océane, Rémi, Solène"},
    Origin{"ES", "Álvaro, Begoña, Iker, Lucía, Marisol, Nerea, Paco, Rocío, Sergio, Xavi"},
    Origin{"IT", "Alessia, Beppe, Chiara, Donatella, Fabrizio, Giulia, Matteo, Ornella, Renzo, Tiziana"},
    Origin{"PT", "Afonso, Beatriz, Catarina, Duarte, Filipa, Gonçalo, Inês, Leonor, Tiago, Vasco"},
    Origin{"BR", "Caio, Débora, Fernanda, Jussara, Luana, Marcelo, Raíssa, Thiago, Vinícius, Yasmin"},
    Origin{"NL", "Anouk, Bram, Femke, Gijs, Jelle, Lieke, Maarten, Roos, Sander, Willemijn"},
    Origin{"BE", "Axelle, Dries, Elke, Joris, Lotte, Manon, Pieter, Quinten, Veerle, Wout"},
    Origin{"DK", "Asger, Bodil, Dorthe, Frederikke, Jeppe, Kirsten, Mads, Rasmus, Signe, Trine"},
    Origin{"SE", "Agneta, Björn, Ebba, Gustav, Hjalmar, Linnéa, Måns, Saga, Tove, Viggo"},
    Origin{"NO", "Aslaug, Eirik, Gro, Håkon, Ingvild, Kjetil, Marte, Sigrid, Torbjørn, Øyvind"},
    Origin{"FI", "Aino, Eero, Helmi, Juhani, Kaisa, Lauri, Pekka, Sini, Tuuli, Väinö"},
    Origin{"IS", "Ásta, Birkir, Einar, Guðrún, Hekla, Jökull, Katla, Sigga, Snorri, Svana"},
    Origin{"PL", "Agnieszka, Bartek, Danuta, Grzegorz, Kasia, Łukasz, Małgosia, Paweł, Wojtek, Zuzanna"},
    Origin{"CZ", "Alena, Bohumil, Eliška, Honza, Jitka, Kryštof, Libuše, Otakar, Radka, Vojta"},
    Origin{"SK", "Božena, Ctibor, Dušan, Lenka, Miroslava, Roman, Silvia, Tibor, Viera, Zdenka"},
    Origin{"HU", "Ágnes, Balázs, Csilla, Dénes, Emese, Gábor, Ildikó, Kornél, Réka, Zsófi"},
    Origin{"RO", "Adina, Bogdan, Costel, Doina, Florin, Ileana, Marius, Oana, Radu, Smaranda"},
    Origin{"AT", "Burgi, Ferdl, Gitti, Hannes, Leopold, Resi, Sepp, Traudl, Valentin, Zenzi"},
    Origin{"CH", "Beat, Cédric, Flurina, Ladina, Noemi, Reto, Seraina, Urs, Ursina, Vreni"},
    Origin{"IE", "Aoife, Cian, Deirdre, Fionn, Gráinne, Niamh, Oisín, Padraig, Saoirse, Sinéad"},
    Origin{"GR", "Anthi, Dimitris, Eleni, Fotini, Kostas, Manolis, Nikos, Thalia, Vasso, Yannis"},
    Origin{"TR", "Aylin, Burak, Cemre, Defne, Elif, Emre, Gonca, Kerem, Onur, Zeynep"},
    Origin{"UA", "Bohdana, Danylo, Halyna, Ivanka, Lesia, Mykola, Oksana, Ostap, Solomiya, Taras"},
    Origin{"HR", "Ana Marija, Branko, Dubravka, Goran, Ivana, Jadranka, Krešimir, Luka, Tihana, Zvonimir"},
    Origin{"LT", "Aiste, Domantas, Daiva, Gintaras, Jurga, Karolis, Ramune, Saulius, Urte, Vytas"},
    Origin{"CA", "Aubrey, Bryce, Colette, Darcy, Ethan, Gilles, Kendra, Maxime, Sylvie, Tessa"},
    Origin{"AU", "Bronte, Cooper, Darren, Imogen, Jarrah, Kirra, Lachlan, Matilda, Shane, Tahlia"},
    Origin{"NZ", "Anahera, Beau, Hemi, Kahu, Marama, Ngaire, Rangi, Tui, Wiremu, Zara"},
    Origin{"MX", "Citlali, Diego, Guadalupe, Itzel, Joaquín, Lupita, Memo, Paloma, Rodrigo, Ximena"},
    Origin{"AR", "Agustín, Belén, Facundo, Guadi, Ignacio, Julieta, Micaela, Nahuel, Rosario, Santi"},
    Origin{"IN", "Aarav, Divya, Harish, Ishani, Kavya, Manoj, Neha, Priya, Rohan, Sunita"},
    Origin{"ID", "Agus, Bayu, Dewi, Eka, Gita, Indra, Joko, Putri, Sari, Wayan"},
    Origin{"PH", "Analyn, Benjie, Dalisay, Efren, Jomar, Luzviminda, Marites, Nonoy, Rhea, Tala"},
    Origin{"JP", "Aoi, Daiki, Emi, Haruto, Kenji, Mayumi, Naoko, Ren, Sakura, Yuto"},
    Origin{"KR", "Eunji, Hana, Jihoon, Minseo, Seojun, Somin, Sujin, Taeyang, Yerin, Yuna"},
    Origin{"MA", "Amina, Bilal, Fatima, Hicham, Imane, Khadija, Mehdi, Nadia, Rachid, Samira"},
    Origin{"ZA", "Ayanda, Bongani, Lerato, Mandla, Nomsa, Pieter-Jan, Sipho, Thandi, Themba, Zanele"},
};

}  // namespace

// For 0 to 399. Number 83 is in row 83 % 40 = 3, FR, and skips 83 / 40 = 2 names, which leads to
// Camille. The views point into string literals, so they stay valid, but no terminating zero
// follows a name that has others behind it.
Names::Name Names::At(int index) {
  const Origin& origin = origins[static_cast<std::size_t>(index) % origins.size()];
  std::string_view names = origin.names;
  // Drops one name with its comma and space in each round. Number 400 would need a tenth round,
  // when no comma is left to find.
  for (int before = index / static_cast<int>(origins.size()); before > 0; --before)
    names.remove_prefix(names.find(',') + 2);
  // The tenth name has no comma behind it; find then gives npos and substr takes the rest.
  return {names.substr(0, names.find(',')), origin.country};
}

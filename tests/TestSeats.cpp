#include "Testing.h"
#include "cloud/Seats.h"

TEST_CASE("A connection counts for whoever uses it at the moment, whoever opened it") {
  Seats seats(5);
  for (const int socket : {1, 2, 3, 4, 5}) seats.Take(socket, "proxy");
  for (const int socket : {2, 3, 4}) seats.GiveTo(socket, "crowd");
  seats.BecomeStream(3);
  seats.GiveTo(5, "home");
  CHECK(seats.Take(6, "proxy") == 2);  // the crowd still has most
  seats.GiveTo(2, "home");             // one that has gone
  CHECK_FALSE(seats.Has(2));
}

TEST_CASE("When all seats are taken, one of the address that holds most is given up, whatever it does") {
  Seats seats(6);
  for (const int socket : {1, 2, 3, 4}) CHECK_FALSE(seats.Take(socket, "crowd"));
  for (const int socket : {5, 6}) CHECK_FALSE(seats.Take(socket, "home"));

  seats.Use(1);
  CHECK(seats.Take(7, "late") == 2);  // all rest, and it did so longest
  CHECK_FALSE(seats.Has(2));
  seats.Leave(7);

  seats.Take(7, "crowd");
  for (const int socket : {4, 3, 1}) seats.Wait(socket);
  CHECK(seats.Take(8, "late") == 4);  // most wait
  seats.Leave(8);

  seats.Take(8, "crowd");
  for (const int socket : {8, 7, 3}) seats.BecomeStream(socket);
  for (const int socket : {8, 3}) seats.Listen(socket);
  CHECK(seats.Take(9, "late") == 7);  // most are streams, and this one listens to nothing

  // Also one that is new itself, and what is gone isn't counted.
  for (const int socket : {5, 6, 9}) seats.Leave(socket);
  for (const int socket : {10, 11, 12}) CHECK_FALSE(seats.Take(socket, "new"));
  CHECK(seats.Take(13, "new") == 10);
}

TEST_CASE("Of many streams one goes that listens to nothing, wherever it is among them") {
  constexpr int streams = 20;
  for (int idle = 0; idle < streams; ++idle) {
    Seats seats(streams);
    for (int socket = 0; socket < streams; ++socket) {
      CHECK_FALSE(seats.Take(socket, "crowd"));
      seats.BecomeStream(socket);
      if (socket != idle) seats.Listen(socket);
    }
    CHECK(seats.Take(streams, "late") == idle);
  }
}

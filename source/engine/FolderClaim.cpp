#include "engine/FolderClaim.h"

#include <fcntl.h>
#include <sys/file.h>

#include "engine/Files.h"

bool FolderClaim::Take() {
  const int file = open((Files::Data() + "/running").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  return file < 0 || flock(file, LOCK_EX | LOCK_NB) == 0;  // the system lets go of it, however the program ends
}

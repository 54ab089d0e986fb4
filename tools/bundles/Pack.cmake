# Called by the build: cmake -D assets=... -D made=... -D font=... -P Pack.cmake
file(REMOVE_RECURSE ${made})
file(MAKE_DIRECTORY ${made})
file(GLOB folders LIST_DIRECTORIES true ${assets}/bundles/*)
list(APPEND folders ${assets}/DecorScene/data ${font})

set(manifest "")
foreach(folder ${folders})
  if(NOT IS_DIRECTORY ${folder})
    continue()
  endif()
  get_filename_component(name ${folder} NAME)
  file(GLOB_RECURSE files RELATIVE ${folder} ${folder}/*)
  if(name STREQUAL data)
    # Tables that replace the game's own; others would be added to them.
    list(FILTER files INCLUDE REGEX "^(decor_data_|prestige_)")
  endif()
  list(SORT files)
  # The same content gives the same archive, and so the same hash.
  execute_process(COMMAND ${CMAKE_COMMAND} -E tar cf ${made}/${name} --format=zip --mtime=2020-01-01 -- ${files}
                  WORKING_DIRECTORY ${folder} COMMAND_ERROR_IS_FATAL ANY)
  file(SHA256 ${made}/${name} hash)
  string(SUBSTRING ${hash} 0 32 hash)
  list(APPEND manifest "\"${name}\": \"${hash}\"")
endforeach()
list(JOIN manifest ",\n  " manifest)
file(WRITE ${made}/manifest "{\n  ${manifest}\n}\n")

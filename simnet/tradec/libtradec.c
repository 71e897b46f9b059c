/*
 * The simulated exchange library. It forwards every call to the program `tradec` in the same directory. The first call
 * starts that program, which exits with this process.
 *
 * A request consists of its length and its text; a reply of the call's result, the text's length and the text.
 */
#define _GNU_SOURCE
#include <dlfcn.h>
#include <fcntl.h>
#include <limits.h>
#include <spawn.h>
#include <stdint.h>
#include <stdio.h>
#include <string.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#define PING "{\"function\":\"__ping\","

extern char **environ;

static int line = -1;
static pid_t program;

static int start(void) {
  int ends[2], failure;
  char path[PATH_MAX];
  Dl_info library;
  posix_spawn_file_actions_t actions;

  if (!dladdr(&line, &library)) return 0;
  const char *slash = strrchr(library.dli_fname, '/');
  snprintf(path, sizeof path, "%.*s/tradec", slash ? (int)(slash - library.dli_fname) : 1, slash ? library.dli_fname : ".");
  if (socketpair(AF_UNIX, SOCK_STREAM, 0, ends)) return 0;
  for (int i = 0; i < 2; i++) fcntl(ends[i], F_SETFD, FD_CLOEXEC);
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_adddup2(&actions, ends[1], 3);
  failure = posix_spawn(&program, path, &actions, NULL, (char *[]){path, NULL}, environ);
  posix_spawn_file_actions_destroy(&actions);
  close(ends[1]);
  if (failure) close(ends[0]);
  else line = ends[0];
  return !failure;
}

static int sendAll(const void *from, size_t length) {
  for (size_t sent = 0; sent < length;) {
    ssize_t some = write(line, (const char *)from + sent, length - sent);
    if (some <= 0) return 0;
    sent += some;
  }
  return 1;
}

static int receiveAll(void *to, size_t length) {
  for (size_t received = 0; received < length;) {
    ssize_t some = read(line, (char *)to + received, length - received);
    if (some <= 0) return 0;
    received += some;
  }
  return 1;
}

static int forward(const char *request, char *reply, uint32_t size, uint32_t *length, int32_t *result) {
  uint32_t requestLength = strlen(request), kept;
  char rest;
  if (!sendAll(&requestLength, 4) || !sendAll(request, requestLength)) return 0;
  if (!receiveAll(result, 4) || !receiveAll(length, 4)) return 0;
  kept = *length < size ? *length : size;
  if (!receiveAll(reply, kept)) return 0;
  for (; kept < *length; kept++)
    if (!receiveAll(&rest, 1)) return 0;
  return 1;
}

int CallAlt(const char *request, char *reply, uint32_t size, uint32_t *length) {
  int32_t result;
  /* the application sends this at every start, so it is answered without starting the program */
  if (!strncmp(request, PING, strlen(PING))) {
    *length = snprintf(reply, size, "{%s", request + strlen(PING));
    return 0;
  }
  if (line < 0 && !start()) {
    *length = snprintf(reply, size, "the exchange program can't be started");
    return 1;
  }
  if (forward(request, reply, size, length, &result)) return result;
  close(line);
  line = -1;
  waitpid(program, NULL, 0);
  *length = snprintf(reply, size, "the exchange program has ended");
  return 1;
}

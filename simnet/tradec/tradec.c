/*
 * Stand-in for the exchange library: one entry point that takes and answers JSON text.
 *
 * It knows one user with a passphrase, a seed and registered wallets, kept in the file that startCore names, and serves
 * the exchange's page. Two functions of its own serve tests: __wait answers late, __fill answers with a long text.
 *
 *   cc -shared -fPIC -pthread -o libtradec.so tradec.c
 */
#include <arpa/inet.h>
#include <pthread.h>
#include <stdarg.h>
#include <stdint.h>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <time.h>
#include <unistd.h>

#define TEXT 4096

static struct {
  int running, loggedIn, orders;
  char db[TEXT], log[TEXT];
  /* what the file holds; an empty passphrase means that nobody was initialised */
  char pass[TEXT], seed[TEXT], wallets[TEXT];
} core;

static int server = -1;
static char site[TEXT];
static pthread_t serving;

/* The text of a member's value, without the quotes of a string. Names are unique in every request. */
static void get(const char *json, const char *name, char *value) {
  char key[64];
  snprintf(key, sizeof key, "\"%s\":", name);
  const char *from = strstr(json, key);
  size_t length = 0;
  value[0] = 0;
  if (!from) return;
  from += strlen(key);
  if (*from == '"') {
    for (from++; from[length] && from[length] != '"'; length++)
      if (from[length] == '\\') length++;
  } else {
    length = strcspn(from, ",}");
    if (!strncmp(from, "null", 4)) length = 0;
  }
  snprintf(value, TEXT, "%.*s", (int)length, from);
}

static void makeDirectories(const char *file) {
  char path[TEXT];
  snprintf(path, TEXT, "%s", file);
  for (char *slash = strchr(path + 1, '/'); slash; slash = strchr(slash + 1, '/')) {
    *slash = 0;
    mkdir(path, 0700);
    *slash = '/';
  }
}

static void note(const char *text) {
  FILE *file = fopen(core.log, "a");
  if (!file) return;
  fprintf(file, "%ld [INF] CORE: %s\n", (long)time(NULL), text);
  fclose(file);
}

static void readLine(FILE *file, char *value) {
  if (!fgets(value, TEXT, file)) value[0] = 0;
  value[strcspn(value, "\n")] = 0;
}

static void load(void) {
  FILE *file = fopen(core.db, "r");
  core.pass[0] = core.seed[0] = core.wallets[0] = 0;
  if (!file) return;
  readLine(file, core.pass);
  readLine(file, core.seed);
  readLine(file, core.wallets);
  fclose(file);
}

static void save(void) {
  FILE *file = fopen(core.db, "w");
  if (!file) return;
  fprintf(file, "%s\n%s\n%s\n", core.pass, core.seed, core.wallets);
  fclose(file);
}

static const char *kindOf(const char *path) {
  const char *end = strrchr(path, '.');
  if (end && !strcmp(end, ".js")) return "text/javascript";
  if (end && !strcmp(end, ".css")) return "text/css";
  if (end && !strcmp(end, ".svg")) return "image/svg+xml";
  if (end && !strcmp(end, ".png")) return "image/png";
  return "text/html; charset=utf-8";
}

static void answerRequest(int client) {
  char request[TEXT] = "", path[TEXT], file[2 * TEXT], chunk[TEXT];
  size_t length;
  if (read(client, request, TEXT - 1) <= 0 || sscanf(request, "GET %4000[^ ?]", path) != 1) return;
  snprintf(file, sizeof file, "%s%s%s", site, path, path[strlen(path) - 1] == '/' ? "index.html" : "");
  FILE *found = strstr(path, "..") ? NULL : fopen(file, "r");
  dprintf(client, "HTTP/1.0 %s\r\nContent-Type: %s\r\n\r\n", found ? "200 OK" : "404 Not Found", kindOf(file));
  while (found && (length = fread(chunk, 1, TEXT, found)) > 0)
    if (send(client, chunk, length, MSG_NOSIGNAL) < 0) break;
  if (found) fclose(found);
}

static void *serve(void *unused) {
  int client;
  while ((client = accept(server, NULL, NULL)) >= 0) {
    answerRequest(client);
    close(client);
  }
  return unused;
}

static int startServer(const char *address) {
  struct sockaddr_in where = {.sin_family = AF_INET};
  char host[TEXT];
  int port = 0, yes = 1;
  if (sscanf(address, "%4000[^:]:%d", host, &port) != 2 || inet_pton(AF_INET, host, &where.sin_addr) != 1) return -1;
  where.sin_port = htons(port);
  server = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  setsockopt(server, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  if (bind(server, (struct sockaddr *)&where, sizeof where) || listen(server, 16)) {
    close(server);
    server = -1;
    return -1;
  }
  return pthread_create(&serving, NULL, serve, NULL);
}

static void stopServer(void) {
  if (server < 0) return;
  shutdown(server, SHUT_RDWR);
  pthread_join(serving, NULL);
  close(server);
  server = -1;
}

static struct {
  char *text;
  uint32_t size, length;
} reply;

/* Writes what fits, and counts the rest too. */
static int say(int answer, const char *format, ...) {
  va_list values;
  va_start(values, format);
  reply.length = vsnprintf(reply.text, reply.size, format, values);
  va_end(values);
  return answer;
}

static int fail(const char *text) { return say(1, "{\"error\":\"%s\"}", text); }

static int call(const char *name, const char *params) {
  char pass[TEXT], value[TEXT];
#define IS(wanted) (!strcmp(name, wanted))
  if (IS("__ping")) return say(0, "{\"params\":%s}", params);
  if (IS("__wait")) {
    usleep(atoi(params) * 1000);
    return say(0, "%s", params);
  }
  if (IS("__fill")) {
    memset(reply.text, 'x', reply.size);
    reply.length = atoi(params);
    return 1;
  }
  if (IS("startCore")) {
    if (core.running) return fail("the core is already running");
    get(params, "dbPath", core.db);
    get(params, "logFilename", core.log);
    makeDirectories(core.db);
    makeDirectories(core.log);
    load();
    core.running = 1;
    note("started");
    return say(0, "");
  }
  if (!core.running) return fail("the core is not running");
  if (IS("startServer")) {
    get(params, "sitedir", site);
    get(params, "webaddr", value);
    return startServer(value) ? fail("the address is in use") : say(0, "");
  }
  if (IS("shutdown")) {
    stopServer();
    note("shut down");
    memset(&core, 0, sizeof core);
    return say(0, "");
  }
  if (IS("IsInitialized")) return say(0, core.pass[0] ? "true" : "false");
  if (IS("User")) {
    int has = strstr(core.wallets, "[42]") != NULL;
    return say(0, "{\"initialized\":%s,\"loggedIn\":%s,\"assets\":{\"42\":{\"id\":42,\"symbol\":\"tav\",\"wallet\":%s}}}",
               core.pass[0] ? "true" : "false", core.loggedIn ? "true" : "false",
               has ? "{\"running\":true}" : "null");
  }
  if (IS("Logout")) {
    if (core.orders) return fail("cannot log out with active orders");
    core.loggedIn = 0;
    return say(0, "");
  }
  if (IS("__orders")) {
    core.orders = atoi(params);
    return say(0, "");
  }

  /* whatever is left wants the application's passphrase */
  get(params, strstr(params, "\"appPass\":") ? "appPass" : "pass", pass);
  if (IS("Init")) {
    if (core.pass[0]) return fail("already initialized, login instead");
    get(params, "seed", core.seed);
    if (!core.seed[0]) strcpy(core.seed, "c2ltbmV0IGV4Y2hhbmdlIHNlZWQsIG5vdCBhIHNlY3JldA==");
    strcpy(core.pass, pass);
    core.loggedIn = 1;
    save();
    return say(0, "");
  }
  if (!core.pass[0] || strcmp(core.pass, pass)) return fail("incorrect password");
  if (IS("Login")) {
    core.loggedIn = 1;
    return say(0, "");
  }
  if (IS("ExportSeed")) return say(0, "\"%s\"", core.seed);
  if (IS("SetWalletPassword")) return say(0, "");
  if (IS("CreateWallet") || IS("UpdateWallet")) {
    char entry[TEXT + 2], id[TEXT];
    get(params, "assetID", id);
    snprintf(entry, sizeof entry, "[%s]", id);
    if (strstr(core.wallets, entry)) return IS("UpdateWallet") ? say(0, "") : fail("wallet already exists");
    strncat(core.wallets, entry, TEXT - strlen(core.wallets) - 1);
    save();
    return say(0, "");
  }
  return say(1, "unknown function %s", name);
}

int CallAlt(const char *request, char *text, uint32_t size, uint32_t *length) {
  char name[TEXT];
  const char *params = strstr(request, "\"params\":");
  get(request, "function", name);
  /* without the brace that closes the request */
  char *own = strdup(params ? params + strlen("\"params\":") : "null}");
  own[strlen(own) - 1] = 0;
  reply.text = text;
  reply.size = size;
  reply.length = 0;
  int answer = call(name, own);
  *length = reply.length;
  free(own);
  return answer;
}

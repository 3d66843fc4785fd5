/* Stand-in for the acceleration library. Like the real one it responds on its own threads, may still report after
   pp_stop, and never waits for its threads: they can be blocked in the callback until the caller's loop runs.

   Regions: EMPTY_REGION has no nodes, SILENT_REGION never reports the result of a start, all others have two pages. */
#include <pthread.h>
#include <stdarg.h>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>
#include <unistd.h>

enum { USER = 100, STARTED = 101, PROBE = 103, NODES = 104 };
enum { EMPTY_REGION = 803, SILENT_REGION = 804 };
enum { START_MS = 300, PROBE_MS = 1000 };

typedef void (*callback)(int type, const char *json);

typedef struct {
  callback report;
  int known_user;
  int page;
  /* Counts starts and stops: a thread that finds another number than it began with has been stopped. */
  int run;
} session;

typedef struct {
  session *of;
  int run, type, node;
  char json[2048];
} task;

static pthread_mutex_t lock = PTHREAD_MUTEX_INITIALIZER;

static void begin(void *(*work)(void *), task *given) {
  pthread_t thread;
  if (pthread_create(&thread, NULL, work, given) == 0) pthread_detach(thread);
  else free(given);
}

static void *say(void *given) {
  task *t = given;
  t->of->report(t->type, t->json);
  free(t);
  return NULL;
}

static void answer(session *s, int type, const char *format, ...) {
  task *t = calloc(1, sizeof *t);
  va_list values;
  va_start(values, format);
  vsnprintf(t->json, sizeof t->json, format, values);
  va_end(values);
  t->of = s;
  t->type = type;
  begin(say, t);
}

static int stopped(task *t) {
  pthread_mutex_lock(&lock);
  int is = t->run != t->of->run;
  pthread_mutex_unlock(&lock);
  return is;
}

static void *accelerate(void *given) {
  task *t = given;
  usleep(START_MS * 1000);
  if (!stopped(t)) t->of->report(STARTED, "{\"code\":0,\"msg\":\"加速成功\"}");
  for (unsigned seed = t->run; !stopped(t); usleep(PROBE_MS * 1000)) {
    snprintf(t->json, sizeof t->json, "{\"code\":0,\"data\":{\"node_delay\":%d,\"node_loss\":%d}}",
             18 + t->node % 20 + rand_r(&seed) % 6, rand_r(&seed) % 20 == 0);
    t->of->report(PROBE, t->json);
  }
  free(t);
  return NULL;
}

static long number(const char *json, const char *member) {
  const char *found = strstr(json, member);
  return found ? strtol(found + strlen(member), NULL, 10) : 0;
}

void *pp_init(callback report) {
  session *s = calloc(1, sizeof *s);
  s->report = report;
  return s;
}

void pp_set_user(session *s, const char *json) {
  s->known_user = strstr(json, "\"token\":\"\"") == NULL;
  answer(s, USER, s->known_user ? "{\"code\":0,\"msg\":\"ok\"}" : "{\"code\":401,\"msg\":\"加速器凭证无效\"}");
}

void pp_get_node(session *s, const char *json) {
  static const char *const cities[] = {"上海", "广州", "北京", "成都", "香港", "东京"};
  long region = number(json, "\"server_id\":");
  s->page = strstr(json, "\"more\":true") ? s->page + 1 : 0;
  if (region == EMPTY_REGION || s->page > 1) {
    answer(s, NODES, "{\"code\":0,\"data\":{\"nodesinfo\":[],\"more\":false}}");
    return;
  }
  char list[1536] = "";
  for (int i = 0; i < 6; i++) {
    int place = s->page * 6 + i + 1;
    sprintf(list + strlen(list), "%s{\"id\":%ld,\"nodename\":\"%s %02d\",\"delay\":%d}", i ? "," : "",
            region * 100 + place, cities[i], s->page + 1, 12 + place * 7);
  }
  answer(s, NODES, "{\"code\":0,\"data\":{\"nodesinfo\":[%s],\"more\":%s}}", list, s->page ? "false" : "true");
}

void pp_start(session *s, const char *json) {
  pthread_mutex_lock(&lock);
  int run = ++s->run;
  pthread_mutex_unlock(&lock);
  if (!s->known_user) {
    answer(s, STARTED, "{\"code\":401,\"msg\":\"请先设置加速器凭证\"}");
    return;
  }
  if (number(json, "\"server_id\":") == SILENT_REGION) return;
  task *t = calloc(1, sizeof *t);
  t->of = s;
  t->run = run;
  t->node = (int)number(json, "\"node_id\":");
  begin(accelerate, t);
}

void pp_stop(session *s) {
  pthread_mutex_lock(&lock);
  s->run++;
  pthread_mutex_unlock(&lock);
}

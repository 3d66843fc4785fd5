// Random scenarios of the accelerator: nobody pays for time that isn't accelerated, and a run can always be stopped.

import { beforeAll, describe, expect, test, vi } from 'vitest';
import { serialLane } from '../ui/kit/flow.ts';
import { seededRandom, shrinkCourse } from '../ui/kit/random-scenarios.ts';
import { clock, OPERATIONS, type Operation, startComputer } from './helpers/accelerating-computer.ts';

const { acceleratorService } = await import('../ui/accelerator/accelerator-service.ts');
const { createGameSelection } = await import('../ui/accelerator/games/game-selection.ts');
const { AcceleratorSession } = await import('../ui/accelerator/session/accelerator-session.ts');
const { createPaidSessions } = await import('../ui/accelerator/session/paid-sessions.ts');
const { desktop } = await import('../ui/service/desktop.ts');
const { sessionEnd } = await import('../ui/service/session/session-end.ts');
const { logoutCurrentSession } = await import('../ui/service/session/logout.ts');
const { setTokens } = await import('../ui/service/session/tokens.ts');

// More scenarios, or different ones: RACES=50000 SEED=1000000 npm test -- accelerator-races
const RUNS = Number(process.env.RACES ?? 300);
const FIRST_SEED = Number(process.env.SEED ?? 1);
/** The main process notices the end of a run at its next heartbeat. */
const HEARTBEAT_S = 180;

const RULES = {
  billed: 'no session stays open while nothing is accelerated',
  paid: 'at most one heartbeat interval is paid without being accelerated',
  elsewhere: 'signing out ends no session of another computer',
  stuck: 'the screen stops showing "starting"',
  shown: 'the screen shows a run that continues',
  lasts: 'a run continues until something ends it',
  over: 'nothing is accelerated after signing out',
  prompt: 'the prompt for administrator rights appears only after the user did something',
  quick: 'signing out and quitting take seconds',
  starts: 'a start succeeds once everything works again',
  quits: 'the application can quit',
};
type Rule = keyof typeof RULES;

type Step =
  | [does: 'wait', ms: number]
  | [does: 'start', game: number]
  /** Another computer of the same user starts. */
  | [does: 'elsewhere', game: number]
  /** The next such request is slow, never arrives, or is carried out with a lost or empty answer. */
  | [does: 'slow', operation: Operation, ms: number]
  | [does: 'unsent' | 'lost' | 'empty', operation: Operation]
  /** The library refuses the next stops. */
  | [does: 'stubborn', times: number]
  | [does: 'slow prompt', ms: number]
  | [does: (typeof PLAIN)[number]];
const PLAIN = [
  ...['open', 'open', 'leave', 'leave', 'stop', 'killed', 'hangs', 'silent', 'failing', 'declined', 'expired'],
  ...['token expired', 'wake', 'sign out', 'quit'],
] as const;

const HARMLESS: Step[0][] = ['open', 'leave', 'wait', 'start', 'slow prompt', 'wake', 'token expired'];

function randomCourse(seed: number): Step[] {
  const { random, any } = seededRandom(seed);
  const wait = (...limits: number[]): Step => ['wait', Math.ceil(random() * any(limits))];
  const step = (): Step => {
    const kind = random();
    if (kind < 0.15) return ['start', any([1, 1, 2])];
    if (kind < 0.45) return wait(20, 100, 500, 1000, 3000, 10_000, 50_000, 200_000);
    if (kind < 0.53) return ['slow', any(OPERATIONS), any([300, 3000, 20_000])];
    if (kind < 0.6) return [any(['unsent', 'lost', 'empty']), any(OPERATIONS)];
    if (kind < 0.62) return ['stubborn', any([1, 4])];
    if (kind < 0.64) return ['slow prompt', any([5000, 50_000])];
    if (kind < 0.66) return ['elsewhere', any([1, 2])];
    return [any(PLAIN)];
  };
  const steps = Array.from({ length: 3 + random() * 12 }, step);
  return [['open'], ['wait', 100], ['start', 1], wait(100, 700, 3000), ...steps];
}

/** Runs a scenario, lets everything settle, and returns the violated rules with details. */
async function play(course: Step[]): Promise<Map<Rule, string>> {
  const computer = await startComputer();
  const { service, helpers, window } = computer;
  setTokens('access', 'refresh');
  sessionEnd.cancel();
  const broken = new Map<Rule, string>();
  const check = (rule: Rule, holds: boolean, seen: object) => holds || broken.set(rule, JSON.stringify(seen));

  const lane = serialLane();
  const sessions = createPaidSessions(acceleratorService);
  let selection = createGameSelection(acceleratorService, async () => []);
  let screen: InstanceType<typeof AcceleratorSession> | undefined;
  /** After the loss of the acceleration process the user may have to answer a prompt before signing out or quitting. */
  const slowToStop = course.some(([does]) => ['killed', 'hangs', 'stubborn'].includes(does));
  let elsewhere = '';
  /** The other computer's session looks like one of an unanswered start, or a newly opened screen may settle it. */
  let mistakable = false;
  let openedAt = 0;
  let quitting: number | undefined;
  let signingOut = false;
  let signedOut = false;

  const leave = () => {
    screen?.close();
    selection.close();
    screen = undefined;
  };
  const fault = (changes: Partial<typeof helpers.faults>) => () => void Object.assign(helpers.faults, changes);
  const moves: Record<Step[0], (...what: never[]) => unknown> = {
    wait() {},
    open() {
      if (screen || signingOut || window.isDestroyed()) return;
      mistakable ||= elsewhere !== '';
      openedAt = clock.now();
      selection = createGameSelection(acceleratorService, async () => []);
      const bridge = desktop.accelerator;
      const service = acceleratorService;
      screen = new AcceleratorSession({
        bridge,
        isWindows: true,
        service,
        sessions,
        selection,
        clock,
        toast() {},
        lane,
      });
      void selection.loadAcceleratorGames();
    },
    leave,
    async start(id: number) {
      const game = selection.get().games.find(({ game_id }) => game_id === id);
      if (game) await selection.selectGame(game);
      await screen?.startAcceleration();
    },
    stop: () => screen?.get().status === 'running' && screen.stopAcceleration(),
    elsewhere(game: number) {
      elsewhere = service.startElsewhere(game);
      const sameGame = course.some(([does, what]) => does === 'start' && what === game);
      mistakable = sameGame || clock.now() - openedAt < 10_000;
    },
    slow: (operation: Operation, ms: number) => service.faults.slow.set(operation, ms),
    unsent: (operation: Operation) => service.faults.unsent.add(operation),
    lost: (operation: Operation) => service.faults.lost.add(operation),
    empty: (operation: Operation) => service.faults.empty.add(operation),
    stubborn: (stubborn: number) => fault({ stubborn })(),
    'slow prompt': (promptMs: number) => fault({ promptMs })(),
    silent: fault({ silent: true }),
    failing: fault({ failing: true }),
    declined: fault({ declined: true }),
    killed: helpers.kill,
    hangs: fault({ hangs: true }),
    wake: computer.wake,
    quit() {
      quitting ??= clock.now();
      computer.quit();
    },
    expired: () => service.openSession() && service.close(service.openSession()),
    'token expired': service.expireToken,
    async 'sign out'() {
      if (signingOut || quitting) return;
      signingOut = true;
      const { requests } = service;
      const [began, before] = [clock.now(), requests.length];
      signedOut = await logoutCurrentSession();
      if (computer.quitAt) return; // its page ended with the application
      signingOut = signedOut;
      const sent = requests.slice(before);
      const took = (sent.find(({ operation }) => operation === 'logout')?.at ?? began) - began;
      check('quick', (took < 8000 && clock.now() - began < 13_000) || slowToStop, { took });
      const ended = sent.some(({ operation, session }) => operation === 'stop' && session === elsewhere);
      check('elsewhere', !ended || mistakable, { elsewhere });
    },
  };
  for (const [does, ...what] of course) {
    void moves[does](...(what as never[]));
    await clock.pass(does === 'wait' ? Number(what[0]) : 0);
  }
  await clock.pass(100_000);
  for (const faults of Object.values(service.faults)) faults.clear();
  helpers.repair();
  await clock.pass(60_000);
  const { prompts } = helpers;
  await clock.pass(2 * HEARTBEAT_S * 1000);

  const session = service.openSession();
  const { accelerates, accelerated } = helpers;
  const { used } = service;
  const status = window.isDestroyed() ? undefined : screen?.get().status;
  const failed = service.requests.filter((request) => request.failed);
  const someFailed = (operation: Operation) => failed.some((request) => request.operation === operation);
  // The service closes a session by itself when it gets no heartbeats, such as one whose start it carries out too late.
  const lostTwice = someFailed('start') && (someFailed('remain') || someFailed('logout'));
  const foreign = session !== '' && session === elsewhere;
  const excused = someFailed('stop') || lostTwice || foreign;
  const { abandoned } = service;
  const unused = session && !accelerates && !foreign;
  check('billed', !unused && (!abandoned || excused), { status, signedOut, abandoned });
  // The service bills from the moment when it opens the session, before the prompt for administrator rights.
  const prompted = course.some(([does]) => does === 'slow prompt') ? 50 : 0;
  check('paid', used <= accelerated + prompted + HEARTBEAT_S + 20 || elsewhere !== '' || excused, {
    used,
    accelerated,
  });
  check('stuck', status !== 'starting', { accelerates });
  check('shown', !accelerates || !status || status === 'running', { status });
  const isEnded = course.some(([does]) => !HARMLESS.includes(does));
  check('lasts', accelerates || accelerated === 0 || isEnded, {});
  check('over', !(signedOut || computer.quitAt) || !accelerates, {});
  check('prompt', helpers.prompts === prompts || course.some(([does]) => does === 'hangs'), {});
  if (quitting) check('quick', (computer.quitAt ?? Infinity) - quitting < 8000 || slowToStop, { quitting });
  if (!signedOut && !computer.quitAt) {
    leave();
    moves.open();
    await clock.pass(1000);
    void moves.start(...([1] as never[]));
    // The first requests to a process that hangs time out.
    await clock.pass(60_000);
    check('starts', screen?.get().status === 'running', { shown: screen?.get() });
  }
  // A process that hangs refuses the first time.
  for (let attempt = 1; attempt <= 2 && !computer.quitAt; attempt++) {
    computer.quit();
    await clock.pass(20_000);
  }
  check('quits', computer.quitAt !== undefined, {});
  leave();
  sessions.close();
  await computer.close();
  return broken;
}

beforeAll(() => {
  for (const level of ['log', 'info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
});

const START: Step[] = [['open'], ['wait', 100], ['start', 1]];
const EXPIRED: Step[] = [...START, ['wait', 300], ['expired']];
const RUN: Step[] = [...START, ['wait', 10_000]];
test.each<[string, ...Step[]]>([
  ['a run ends after the user has left the screen', ...RUN, ['leave'], ['killed']],
  ['the service ends the session during a start', ...EXPIRED, ['slow', 'remain', 20_000]],
  ['the library then refuses to stop again', ...EXPIRED, ['slow', 'remain', 300], ['wait', 500], ['stubborn', 4]],
  [
    'the user signs out while asked for administrator rights',
    ['slow prompt', 50_000],
    ...START,
    ['wait', 100],
    ['sign out'],
  ],
  [
    'the user starts during a slow sign-out',
    ['open'],
    ['slow', 'logout', 3000],
    ['sign out'],
    ['wait', 100],
    ['start', 1],
  ],
  ['the user signs out before a start is answered', ...START, ['slow', 'start', 1000], ['wait', 100], ['sign out']],
  [
    'the service opens a session while the user signs out',
    ['slow', 'start', 300],
    ['slow', 'logout', 300],
    ...START,
    ['wait', 100],
    ['sign out'],
  ],
  ['the service is slow to settle a run when the user signs out', ...RUN, ['slow', 'stop', 300], ['sign out']],
  ['the user starts during a slow quit', ['open'], ['slow', 'logout', 1000], ['quit'], ['wait', 100], ['start', 1]],
  ['the answer to a start is lost', ['lost', 'start'], ...START],
  ['the answer to a start is lost, and the user signs out', ['lost', 'start'], ...START, ['wait', 100], ['sign out']],
  ['the user signs out after a start that never arrived', ['unsent', 'start'], ...RUN, ['elsewhere', 2], ['sign out']],
  [
    'the user signs out during a start that replaces a run and never arrives',
    ...RUN,
    ['slow', 'start', 3000],
    ['unsent', 'start'],
    ['start', 2],
    ['wait', 500],
    ['sign out'],
  ],
  ['the screen is opened again without a connection', ...RUN, ['leave'], ['unsent', 'remain'], ['open']],
  ['the acceleration process hangs when the user quits', ...RUN, ['hangs'], ['quit']],
  ['the token expires during a run, and the user has left the screen', ...RUN, ['leave'], ['token expired']],
  ['the service does not answer the sign-out', ...RUN, ['lost', 'logout'], ['sign out']],
  ['the library hangs, and refuses to stop', ['silent'], ...START, ['wait', 2000], ['stubborn', 4], ['start', 2]],
])('%s', async (_, ...course) => {
  expect([...(await play(course))]).toEqual([]);
});

describe('random scenarios', () => {
  const seedsThatBreak = new Map<Rule, number[]>();

  beforeAll(async () => {
    for (let seed = FIRST_SEED; seed < FIRST_SEED + RUNS; seed++) {
      for (const rule of (await play(randomCourse(seed))).keys()) {
        seedsThatBreak.set(rule, [...(seedsThatBreak.get(rule) ?? []), seed]);
      }
    }
  }, 900_000);

  test.each(Object.entries(RULES) as [Rule, string][])(
    '%s: %s',
    async (rule) => {
      const seeds = seedsThatBreak.get(rule) ?? [];
      const found = new Map<string, string>();
      for (const seed of seeds.slice(0, 20)) {
        const course = await shrinkCourse(randomCourse(seed), async (shorter) => (await play(shorter)).has(rule));
        const shape = course.filter(([does]) => does !== 'wait').join();
        const told = `seed ${seed}: ${course.map((step) => step.join(' ')).join(', ')} => ${(await play(course)).get(rule)}`;
        if (!found.has(shape)) found.set(shape, told);
      }
      const shortest = [...found.values()].sort((a, b) => a.length - b.length);
      expect(seeds.length, `of ${RUNS} runs\n${shortest.join('\n')}\n`).toBe(0);
    },
    120_000,
  );
});

// A network namespace without a way out, in which tests may let WebRTC use UDP.
import { run } from './steps.ts';

/** The link between the two unconnected ends makes Chromium report itself online. */
const LINKS = `ip link set lo up && ip link add a0 type veth peer name a1 && ip addr add 10.99.0.1/32 dev a0 &&
  ip link set a0 up && ip link set a1 up && exec "$@"`;

/** The command that runs another one in such a namespace, or undefined where the system doesn't allow it. */
export async function sealedNetwork(): Promise<string[] | undefined> {
  const asUser = process.getuid?.() === 0 ? [] : ['--map-current-user', '--keep-caps'];
  const seal = ['unshare', ...asUser, '--net', 'sh', '-c', LINKS, 'sealed'];
  const [command = '', ...args] = seal;
  return run(command, [...args, 'true']).then(
    () => seal,
    () => undefined,
  );
}

/*
 * Starts the service on `PORT` or 4810, prints the accounts for signing in, and tells a parent
 * process, if there is one, that it is listening. A failed start exits with code 1.
 */
import { SMS_CODE } from './groups/sign-in.ts';
import { accounts } from './seed/people.ts';
import { startService } from './service.ts';

const service = await startService({ port: Number(process.env.PORT ?? 4810) }).catch(({ message }) => {
  console.error(message);
  process.exit(1);
});
service.world.lively = process.env.STANDIN_LIVELY === '1';
console.log(`Service: ${service.url}`);
for (const { nickname, phone, password } of accounts)
  console.log(`  ${nickname}  phone ${phone}  password ${password}`);
console.log(`  every SMS code is ${SMS_CODE}`);
process.send?.('listening');

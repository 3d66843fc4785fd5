import { SMS_CODE } from './groups/sign-in.ts';
import { accounts } from './seed/people.ts';
import { startService } from './service.ts';

const service = await startService({ port: Number(process.env.PORT ?? 4810) });
console.log(`服务已启动: ${service.url}`);
for (const { nickname, phone, password } of accounts) console.log(`  ${nickname}  手机号 ${phone}  密码 ${password}`);
console.log(`  短信验证码都是 ${SMS_CODE}`);

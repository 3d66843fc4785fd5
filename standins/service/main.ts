import { startService } from './service.ts';

const service = await startService({ port: Number(process.env.PORT ?? 4810) });
console.log(`服务已启动: ${service.url}`);

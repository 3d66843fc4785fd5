import { useEffect } from 'react';
import { desktop } from '../../service/desktop.ts';

export default function LoginPage() {
  useEffect(() => desktop.auth?.showWindow(), []);
  return (
    <main className="grid h-full place-items-center">
      <button
        type="button"
        className="rounded-s bg-accent px-5 py-2 text-on-accent"
        onClick={() =>
          desktop.auth?.loginSuccess({ access_token: 'access', refresh_token: 'refresh', auto_login: true })
        }
      >
        注册/登录
      </button>
    </main>
  );
}

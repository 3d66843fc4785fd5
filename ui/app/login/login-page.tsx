/*
 * Signs the user in by SMS code, by password or through WeChat, and also resets a password. A
 * submitted form passes `findObstacle` first, then `sendLogin`, and its answer goes to `complete`,
 * which stores the choice of automatic login and leaves for the redirect target. A WeChat result
 * takes the same last step if it is already bound; otherwise its temporary token is kept and the
 * phone binding form follows. Errors and notices share one message at the foot of the page.
 */
import { useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Checkbox } from '../../kit/controls/checkbox.tsx';
import { Field } from '../../kit/controls/field.tsx';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { Tabs } from '../../kit/controls/tabs.tsx';
import { ArrowLeftIcon, ChevronRightIcon } from '../../kit/display/icons.ts';
import { useCountdown } from '../../kit/hooks/use-countdown.ts';
import { useDocumentTitle } from '../../kit/hooks/use-document-title.ts';
import { useFlash } from '../../kit/hooks/use-flash.ts';
import { useRoute, useRouter } from '../../kit/router.ts';
import { answerOf, getErrorMessage } from '../../service/client.ts';
import { desktop } from '../../service/desktop.ts';
import { getApiAuthWechatLoginConfig, postApiAuthSmsSend } from '../../service/operations/auth.ts';
import { takeFarewell } from '../../service/session/logout.ts';
import { clearToken, hasToken, isRemembered } from '../../service/session/tokens.ts';
import { isSessionInUse } from '../session.ts';
import { useCloseFlow } from '../title-bar/close-flow.tsx';
import { Agreement } from './agreement.tsx';
import {
  findObstacle,
  type LoginFields,
  type LoginForm,
  type LoginMode,
  normalizeInviteCode,
  sanitizeLoginRedirect,
} from './login.ts';
import { LoginFrame } from './login-frame.tsx';
import { completeLogin, leaveLogin, sendLogin } from './sign-in.ts';
import { readWeChatConfig, type WeChatLoginConfig, type WeChatLoginResult } from './wechat.ts';
import { WeChatLoginEmbed } from './wechat-login-embed.tsx';

const MESSAGE_MS = 3000;

/**
 * `as const` keeps the values as the literals `sms` and `account`, which the `tab` state accepts.
 */
const TABS = [
  { value: 'sms', label: '验证码登录' },
  { value: 'account', label: '账号登录' },
] as const;

/**
 * The failure text serves both a request that throws and an answer that `complete` does not
 * accept.
 */
const SUBMIT: Record<LoginForm, { label: string; failure: string }> = {
  sms: { label: '注册/登录', failure: '登录失败，请检查验证码' },
  account: { label: '登录', failure: '登录失败，请检查密码' },
  'wechat-bind': { label: '注册/登录', failure: '绑定失败，请检查验证码' },
  'reset-password': { label: '重置密码', failure: '重置失败，请检查验证码' },
};

export default function LoginPage() {
  const router = useRouter();
  const { invite, redirect } = useRoute().values;
  const destination = sanitizeLoginRedirect(redirect);
  const closeQuestion = useCloseFlow();

  // `mode` is the screen and `tab` the choice within the `sms` screen, so mode `sms` with tab
  // `account` is the password login.
  const [mode, setMode] = useState<LoginMode>('sms');
  const [tab, setTab] = useState<'sms' | 'account'>('sms');
  const [fields, setFields] = useState<LoginFields>({ phone: '', code: '', password: '', confirm: '' });
  const [agreed, setAgreed] = useState(true);
  const [autoLogin, setAutoLogin] = useState(true);
  const [countdown, setCountdown] = useCountdown();
  const [error = '', setError] = useFlash<string>(MESSAGE_MS);
  // Passed as an initialiser, so the farewell is taken when the page mounts and kept in state for
  // later renders.
  const [farewell] = useState(takeFarewell);
  // The farewell is only a default: it has no timer of its own and fills in whenever no notice is
  // set.
  const [notice = farewell, setNotice] = useFlash<string>(MESSAGE_MS);
  const [wechat, setWechat] = useState<WeChatLoginConfig>();
  const [tempToken, setTempToken] = useState('');

  // Binding and resetting have forms of their own; in the other modes the tab decides. In mode
  // `wechat` the value goes unused while the embed is shown in place of the form.
  const form: LoginForm = mode === 'wechat-bind' || mode === 'reset-password' ? mode : tab;
  const field = (name: keyof LoginFields) => ({
    value: fields[name],
    // Updates from the latest state, so changes to two fields in the same batch do not overwrite
    // each other.
    onChange: (value: string) => setFields((now) => ({ ...now, [name]: value })),
    // The window's ground has the colour that fields have elsewhere.
    boxClassName: 'bg-raised outline-white/15',
  });
  // Keeps the phone number but empties the rest. The login and reset forms share `password`, so
  // without this a password typed for one would turn up in the other.
  const change = (next: LoginMode, nextTab: 'sms' | 'account') => {
    setMode(next);
    setTab(nextTab);
    setFields(({ phone }) => ({ phone, code: '', password: '', confirm: '' }));
  };

  useDocumentTitle('ZOVO - 登录');

  useEffect(() => {
    // On the desktop, a stored session survives a restart only with automatic login. An invite link can open this page
    // during a session, which must be kept.
    if (desktop.auth && hasToken() && !isRemembered() && !isSessionInUse()) clearToken();
    // Asks again because the line above may have cleared the token. Without one, the desktop
    // client shows its window and a browser stays here; with one, the desktop client is told so
    // and a browser goes on to the destination.
    if (!hasToken()) desktop.auth?.showWindow();
    else if (desktop.auth) desktop.auth.alreadyLoggedIn();
    else void leaveLogin(router, destination);
  }, [router, destination]);

  // Callers use the result: when it is not truthy, `submit` shows a failure and the WeChat path
  // looks for a temporary token.
  const complete = (answer: WeChatLoginResult) =>
    completeLogin(answer, autoLogin, () => leaveLogin(router, destination));

  const codeField = useRef<HTMLInputElement>(null);
  // The code field gets the focus before the request, ready for typing. The 60 s countdown starts
  // only after a success, so a failed request can be repeated at once.
  const [sendCode, sendingCode] = useBusy(async () => {
    codeField.current?.focus();
    try {
      await answerOf(postApiAuthSmsSend({ body: { phone: fields.phone } }));
      setCountdown(60);
    } catch (failure) {
      setError(getErrorMessage(failure, '验证码发送失败'));
    }
  });

  const phoneField = useRef<HTMLInputElement>(null);
  const passwordField = useRef<HTMLInputElement>(null);
  // With `entered` set, the focus goes to the phone field if that is empty, otherwise to the new
  // tab's second field: for `account` with a phone number, the password.
  const openTab = (next: typeof tab, entered: boolean) => {
    // Render synchronously: the field must exist before it can be focused.
    flushSync(() => setTab(next));
    const second = next === 'account' ? passwordField : codeField;
    if (entered) (fields.phone ? second : phoneField).current?.focus();
  };
  const [submit, submitting] = useBusy(async () => {
    try {
      const answer = await sendLogin(form, fields, { tempToken, inviteCode: normalizeInviteCode(invite) });
      // A reset does not sign the user in. It leads to the password login with the phone number
      // kept, where the new password has to be entered.
      if (form === 'reset-password') {
        // Render synchronously: the password field must exist before it can be focused.
        flushSync(() => change('sms', 'account'));
        passwordField.current?.focus();
        // An error takes precedence over a notice in the message below, so one still showing would
        // hide the success text.
        setError('');
        setNotice('密码已重置，请使用新密码登录');
      } else if (!complete(answer)) setError(SUBMIT[form].failure);
    } catch {
      setError(SUBMIT[form].failure);
    }
  });

  const [openWeChat, openingWeChat] = useBusy(async () => {
    try {
      const config = readWeChatConfig((await getApiAuthWechatLoginConfig()).data);
      // Without a usable config the mode stays as it is, and the user can go on with the form.
      if (!config) return setError('获取微信登录配置失败');
      setWechat(config);
      setMode('wechat');
    } catch {
      setError('微信登录失败');
    }
  });

  // A bound result that completes ends here. Anything else needs a temporary token to go on to
  // binding; without one, the embed stays and an error is shown.
  const onWeChatResult = (result: WeChatLoginResult) => {
    if (result.bound && complete(result)) return;
    if (!result.temp_token) return setError('微信登录失败');
    // Kept in state because it is needed later, when the binding form is submitted and `sendLogin`
    // receives it.
    setTempToken(result.temp_token);
    change('wechat-bind', 'sms');
  };

  const phone = (
    <Field
      ref={phoneField}
      label="手机号码"
      type="tel"
      autoComplete="tel"
      placeholder="请输入手机号码"
      autoFocus
      {...field('phone')}
    />
  );
  // A code can be requested only with a phone number entered, no countdown running and no request
  // under way.
  const code = (
    <Field
      ref={codeField}
      label="验证码"
      maxLength={6}
      inputMode="numeric"
      autoComplete="one-time-code"
      placeholder="请输入验证码"
      end={
        <button
          type="button"
          disabled={!fields.phone || countdown > 0 || sendingCode}
          onClick={sendCode}
          className="text-note text-accent tabular-nums disabled:text-faint"
        >
          {countdown > 0 ? `${countdown}s` : '获取验证码'}
        </button>
      }
      {...field('code')}
    />
  );

  // The embed needs both the mode and a config. The message at the end is keyed by its text, so a
  // different text mounts a new element and plays the entry transition again.
  return (
    <LoginFrame>
      {mode === 'wechat' && wechat ? (
        <WeChatLoginEmbed config={wechat} onBack={() => setMode('sms')} onResult={onWeChatResult} onError={setError} />
      ) : (
        <form
          noValidate
          className="flex grow flex-col gap-4"
          onSubmit={(event) => {
            // Stops the browser from submitting the form and reloading the page. `noValidate`
            // turns off its own checks, which leaves `findObstacle` to name what is in the way.
            event.preventDefault();
            const obstacle = findObstacle(form, fields, agreed);
            if (obstacle) setError(obstacle);
            else submit();
          }}
        >
          {mode === 'sms' && <Tabs label="登录方式" size="l" tabs={TABS} value={tab} onChange={openTab} />}
          {mode === 'reset-password' && (
            <h1 className="flex items-center gap-3 text-title font-semibold">
              <IconButton label="返回登录" look="filled" tip={false} round onClick={() => change('sms', 'account')}>
                <ArrowLeftIcon />
              </IconButton>
              找回密码
            </h1>
          )}
          {mode === 'wechat-bind' && <h1 className="text-title font-semibold">绑定手机号以完成登录</h1>}

          {phone}
          {form !== 'account' && code}
          {form === 'account' && (
            <Field
              ref={passwordField}
              label="密码"
              type="password"
              autoComplete="current-password"
              placeholder="密码为数字、英文、符号的组合"
              {...field('password')}
            />
          )}
          {form === 'reset-password' && (
            <>
              <Field
                label="新密码"
                type="password"
                autoComplete="new-password"
                placeholder="请输入新密码"
                {...field('password')}
              />
              <Field
                label="确认密码"
                type="password"
                autoComplete="new-password"
                placeholder="请再次输入新密码"
                {...field('confirm')}
              />
            </>
          )}

          {mode === 'sms' && (
            <div className="flex justify-between text-note">
              <Checkbox shape="round" checked={autoLogin} onChange={setAutoLogin}>
                下次自动登录
              </Checkbox>
              {tab === 'account' && (
                <button type="button" className="text-accent" onClick={() => change('reset-password', 'account')}>
                  忘记密码
                </button>
              )}
            </div>
          )}
          <Button type="submit" look="primary" size="l" busy={submitting}>
            {submitting ? (form === 'reset-password' ? '重置中...' : '登录中...') : SUBMIT[form].label}
          </Button>
          {mode === 'sms' && (
            <Button look="ghost" size="s" disabled={openingWeChat} onClick={openWeChat}>
              {openingWeChat ? '加载中...' : '使用微信登录'}
              <ChevronRightIcon />
            </Button>
          )}
          {mode !== 'reset-password' && <Agreement agreed={agreed} onChange={setAgreed} />}
        </form>
      )}
      {(error || notice) && (
        <p
          key={error || notice}
          role={error ? 'alert' : 'status'}
          className={`pointer-events-none fixed bottom-16 left-1/2 -translate-x-1/2 rounded-s bg-raised px-4 py-2 shadow-float transition duration-250 starting:translate-y-4 starting:opacity-0 ${error ? 'text-danger-text' : 'text-success'}`}
        >
          {error || notice}
        </p>
      )}
      {closeQuestion}
    </LoginFrame>
  );
}

/*
 * Offers code redemption as a page of its own, sharing its state logic and form with the dialog.
 * `useRedemption` holds the whole state, and `grantedHours` decides between the form and the
 * success view. Finishing the success view calls `restart`, which brings the form back.
 */
import { Picture } from '../../kit/display/picture.tsx';
import { useDocumentTitle } from '../../kit/hooks/use-document-title.ts';
import { useRouter } from '../../kit/router.ts';
import { RedemptionForm, RedemptionSuccess } from './redemption-form.tsx';
import { useRedemption } from './use-redemption.ts';

/**
 * The `redirect` value is `/cdk` in percent-encoded form, which keeps the path intact as a query
 * value.
 */
const LOGIN = '/login/?redirect=%2Fcdk';

export default function CdkPage() {
  useDocumentTitle('ZOVO · 活动兑换');
  const router = useRouter();
  const redemption = useRedemption();
  // Undefined means that nothing has been granted yet. The check below is against undefined, so an
  // empty text would still count as a success.
  const { grantedHours, signedIn } = redemption;
  return (
    <main className="flex h-full overflow-y-auto bg-page bg-radial-[60%_50%_at_50%_0] from-accent/14 to-transparent p-6">
      <div className="m-auto w-116 max-w-full">
        <Picture src="/images/logo-text.svg" alt="ZOVO" className="h-8" />
        <p className="mt-8 text-note font-medium text-accent">ZOVO 活动福利</p>
        <h1 className="mt-1 text-hero font-semibold">活动兑换</h1>
        <p className="mt-2 text-muted">
          参与 ZOVO 活动获取兑换码（CDK）。登录账号后输入兑换码，即可领取对应活动的加速时长奖励。
        </p>
        <section className="mt-6 rounded-l bg-raised p-6 shadow-float">
          {grantedHours === undefined ? (
            <>
              <h2 className="text-title font-semibold">兑换加速时长</h2>
              <p className="mt-0.5 mb-5 text-note text-muted">
                登录后自动识别新老用户。若浏览器未保存兑换码，返回后可重新输入。
              </p>
              <RedemptionForm redemption={redemption} placeholder="例如 ABCD-EFGH" />
              {!signedIn && (
                <a
                  href={LOGIN}
                  onClick={(event) => {
                    // Cancels the browser's own navigation, so that the click goes through the
                    // router without loading the document again.
                    event.preventDefault();
                    void router.push(LOGIN);
                  }}
                  className="mx-auto mt-4 block w-fit text-note text-accent hover:underline"
                >
                  先登录账号
                </a>
              )}
            </>
          ) : (
            <RedemptionSuccess hours={grantedHours} onDone={redemption.restart} />
          )}
        </section>
      </div>
    </main>
  );
}

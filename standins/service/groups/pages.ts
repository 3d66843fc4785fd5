// The web pages beside the operations: legal texts, activities, invitation landing pages, and the update feed.
import { html } from 'hono/html';
import { group } from '../api.ts';

/**
 * The `html` tag escapes plain strings but inserts the results of other `html` templates as
 * markup. Pass `content` as such a template, or its tags will show up as text.
 */
const page = (title: string, content: unknown) => html`<!doctype html>
  <html lang="zh-CN">
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width" />
    <title>${title} · ZOVO</title>
    <style>
      body { max-width: 640px; margin: 64px auto; padding: 0 24px; background: #15161d; color: #c9ced7; font: 15px/1.8 'Noto Sans SC', 'Microsoft YaHei', sans-serif }
      h1 { color: #fff; font-size: 28px }
      a { color: #00d3dd }
    </style>
    <h1>${title}</h1>
    ${content}
  </html>`;

export default group((api, world) => {
  api.web.get('/legal/terms', (context) =>
    context.html(
      page(
        '用户协议',
        html`<p>欢迎使用 ZOVO。请友善交流，不发布违法内容，不骚扰他人。</p>
          <p>你对自己的账号负责。违反约定的账号可能被限制使用部分功能。</p>`,
      ),
    ),
  );

  api.web.get('/legal/privacy', (context) =>
    context.html(
      page(
        '隐私政策',
        html`<p>我们只保存提供服务所需要的资料：账号、好友、加入的服务器和你上传的文件。</p>
          <p>你可以随时在设置里修改隐私选项，或申请注销账号。</p>`,
      ),
    ),
  );

  api.web.get('/activities/league', (context) =>
    context.html(page('周末联赛', html`<p>五人一队，周六晚八点开赛。队长在「开黑招募」里留下队名即可报名。</p>`)),
  );

  api.web.get('/activities/survey', (context) =>
    context.html(page('社区问卷', html`<p>比赛、歌会还是教学局？把你想要的活动告诉管理员。</p>`)),
  );

  // Builds a landing page whose only link hands over to the desktop client through its `zovo:`
  // scheme.
  const opening = (title: string, link: string) => page(title, html`<p><a href="${link}">在 ZOVO 客户端中打开</a></p>`);

  api.web.get('/i/:code', (context) =>
    context.html(opening('邀请你加入服务器', `zovo://i/${context.req.param('code')}`)),
  );

  // The invitation goes into a query string, so it is encoded: `a&b` becomes `a%26b` and stays one
  // value. Without an invitation the parameter is empty.
  api.web.get('/join', (context) =>
    context.html(
      opening('邀请你加入 ZOVO', `zovo://login?invite=${encodeURIComponent(context.req.query('invite') ?? '')}`),
    ),
  );

  /** The newest version is the first of the release notes. */
  api.web.get('/updates/latest.yml', (context) => {
    // The outer default covers an empty list of notes and the inner ones a note that lacks a
    // field, so the feed can still be rendered, with version 0.0.0.
    const [{ version = '0.0.0', release_date = '' } = {}] = world.catalogue.releaseNotes;
    return context.text(`version: ${version}\nfiles: []\npath: ''\nsha512: ''\nreleaseDate: '${release_date}'\n`);
  });
});

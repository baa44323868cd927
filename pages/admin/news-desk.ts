/*
 * Publishes news with an optional picture and reward, lists the posts and withdraws published
 * ones. mountNewsDesk binds the handlers once and returns load, which has to run before there are
 * rewards to choose or posts to see. Publishing and withdrawing both go through ask, which throws
 * on failure, and then load the list again. The variable posts holds the last loaded list, in
 * which withdraw looks up the title for its question.
 */
import { asWritten } from '../../shared/kit/as-written.ts';
import { messageOf } from '../../client/core/api.ts';
import { adminApi } from '../../client/admin/admin-ui.ts';
import { type Choice, fillChoices } from '../../client/admin/item-rows.ts';
import { flag, type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { press } from '../../client/kit/pressing/press.ts';
import { confirmed } from '../../client/kit/pressing/question.ts';
import { redraw } from '../../client/kit/drawing/redraw.ts';
import { safePicture } from '../../client/kit/safe-address.ts';
import { translate } from '../../client/language/i18n.ts';
import type { NewsItem } from '../../shared/types/news.ts';
import { field, onSubmit, part, reloadAfter, say, thaiTime } from './page.ts';

type Post = NewsItem & { published: boolean };

const GOLD = 'cash';
const MOST = { gold: 1_000_000, items: 20 };
/**
 * Limits the file itself; as a Base64 data URL, 1,048,576 bytes grow to about 1.4 million
 * characters.
 */
const PICTURE_BYTES = 1024 * 1024;

/** Writing, viewing and deleting the town's news. */
export function mountNewsDesk(): { load(): Promise<void> } {
  const list = part('journalist-list');
  const form = part<HTMLFormElement>('journalist-form');
  const reward = field<HTMLSelectElement>(form, 'rewardType');
  const note = (text: string): void => say('journalist-notice', text);
  let posts: readonly Post[] = [];

  async function load(): Promise<void> {
    const { items, news } = await adminApi<{ items: Choice[]; news: Post[] }>('/api/admin/journalist');
    // The empty id stands for no reward, and publish relies on it being falsy to send a count of
    // 0.
    fillChoices(reward, [
      { id: '', name: 'ไม่มีรางวัล' },
      { id: GOLD, name: 'เงิน · ทอง' },
      ...items.map(({ id, name }) => ({ id, name: `${name} (${id})` })),
    ]);
    posts = news;
    redraw(list, posts.length ? markup`${posts.map(entry)}` : markup`<p class="muted">ยังไม่มีข่าวใหม่</p>`);
  }

  // Starts again from 1, because a count entered for money, such as 5000, would be above the limit
  // of 20 for items. Any choice other than GOLD, even none, gets the item limit.
  function limitReward(): void {
    const count = field(form, 'rewardCount');
    count.max = String(reward.value === GOLD ? MOST.gold : MOST.items);
    count.value = '1';
  }

  async function publish(): Promise<void> {
    const button = form.querySelector<HTMLButtonElement>('button')!;
    button.disabled = true;
    note('กำลังเผยแพร่…');
    try {
      const draft = new FormData(form);
      const rewardType = String(draft.get('rewardType'));
      const rewardCount = rewardType ? Number(draft.get('rewardCount')) : 0;
      // With no file chosen, the form data still holds a File, but an empty one, which readPicture
      // turns into null.
      const image = await readPicture(draft.get('image') as File);
      const post = { title: draft.get('title'), content: draft.get('content'), image, rewardType, rewardCount };
      await ask('POST', '/api/admin/journalist', 'เผยแพร่ไม่สำเร็จ', post);
      // Cleared only after the server has accepted the post, so a failed attempt keeps what was
      // written.
      form.reset();
      // Resetting a form fires no change event on the select, so the limit has to be set by hand.
      limitReward();
      note(await reloadAfter('เผยแพร่ข่าวแล้ว', load));
    } catch (error) {
      note(messageOf(error));
    } finally {
      button.disabled = false;
    }
  }

  async function withdraw(id: string): Promise<void> {
    // The id comes from a button drawn from the same posts, so the post is expected to be found.
    const { title } = posts.find((post) => post.id === id)!;
    if (!(await confirmed(translate(`ยกเลิกเผยแพร่ “${asWritten(title)}”?`)))) return;
    try {
      // Encoding keeps an id with a slash or question mark within its one part of the path.
      await ask('DELETE', `/api/admin/journalist/${encodeURIComponent(id)}`, 'ยกเลิกเผยแพร่ไม่สำเร็จ');
      note(await reloadAfter('ยกเลิกเผยแพร่แล้ว', load));
    } catch (error) {
      note(messageOf(error));
    }
  }

  reward.addEventListener('change', limitReward);
  onSubmit(form.id, publish);
  press(list, '[data-withdraw]', ({ dataset }) => withdraw(dataset.withdraw!));
  return { load };
}

const entry = ({
  id,
  title,
  content,
  image,
  created_at,
  reward_type,
  reward_count,
  rewardName,
  published,
}: Post): Markup => {
  const picture = safePicture(image);
  return markup`
    <article class="card">
      <h3 translate="no">${title}</h3>
      <small class="muted" translate="no">${thaiTime(created_at)}</small>
      <p class="admin-prose" translate="no">${content}</p>
      ${picture && markup`<img src="${picture}" alt="ภาพประกอบ ${asWritten(title)}" loading="lazy" />`}
      ${reward_type && markup`<p>รางวัล ${rewardName} × ${reward_count}</p>`}
      <button type="button" class="button-quiet" data-withdraw="${id}"${flag('disabled', !published)}>${
        published ? 'ยกเลิกเผยแพร่' : 'ยกเลิกเผยแพร่แล้ว'
      }</button>
    </article>`;
};

/** The chosen picture as a data URL, or nothing. */
async function readPicture(file: File): Promise<string | null> {
  if (!file.size) return null;
  if (file.size > PICTURE_BYTES) throw new Error('ภาพต้องมีขนาดไม่เกิน 1 MB');
  // FileReader answers through events; the promise lets publish wait for it and show a read error
  // like any other.
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.addEventListener('load', () => resolve(reader.result as string));
    reader.addEventListener('error', () => reject(new Error('อ่านภาพไม่ได้')));
    reader.readAsDataURL(file);
  });
}

async function ask(method: string, path: string, failed: string, data?: object): Promise<void> {
  const headers = { 'Content-Type': 'application/json' };
  // Without data, JSON.stringify returns undefined and the request has no body, as when
  // withdrawing.
  const reply = await fetch(path, { method, headers, body: JSON.stringify(data) });
  if (reply.ok) return;
  // fetch doesn't reject on an error status, so that is handled here. If the answer isn't JSON,
  // the empty object leads to the caller's text in failed.
  const { error } = await reply.json().catch(() => ({}));
  throw new Error(error || failed);
}

/*
 * Checks how a link is picked out of pasted text: linkIn takes the first one that leads to an
 * allowed host, and pastedLink prefers a new link to the one that stood there before.
 */
import { expect, test } from 'vitest';
import { LINK_HOSTS, linkIn, PasterType, pastedLink } from './stickerFunctions';

/**
 * The single host douyin.com; its subdomains, such as v.douyin.com, count as well.
 */
const douyin = LINK_HOSTS[PasterType.FollowDouyin];

test.each([
  ['a link alone', 'https://www.douyin.com/user/1', 'https://www.douyin.com/user/1'],
  [
    'what the other application shares',
    '8.97 复制打开抖音，看看【木子服饰】 https://v.douyin.com/iABC/ 点击链接',
    'https://v.douyin.com/iABC/',
  ],
  [
    'the second one of two links',
    'https://a.test/x https://v.douyin.com/b',
    'https://v.douyin.com/b',
  ],
  ['a text without a link', '关注抖音号 muzi', undefined],
  ['another service', 'https://www.xiaohongshu.com/user/1', undefined],
  ['a name that only ends like it', 'https://notdouyin.com/1', undefined],
  ['a name that only begins like it', 'https://douyin.com.example.com/1', undefined],
  ['a script', 'javascript:alert(1)//douyin.com', undefined],
])('of a pasted text only the link stays: %s', (_what, text, link) =>
  expect(linkIn(text, douyin)).toBe(link),
);

const [former, next] = ['https://v.douyin.com/old/', 'https://v.douyin.com/new/'];

// In the first case the two links run together and would match as one long link; with the former
// one replaced by a space, the new one is left. In the last case only an a remains, which is no
// link, so the whole text is searched again and gives the former link with its a.
test.each([
  ['a link pasted behind the former one', `${former}${next}`, next],
  ['a shared text before it', `8.97 复制打开抖音 ${next} 点击链接${former}`, next],
  ['a shared text behind it', `${former}8.97 复制打开抖音 ${next}`, next],
  ['the former one, typed on', `${former}a`, `${former}a`],
])('of two links the new one counts: %s', (_what, text, link) =>
  expect(pastedLink(text, former, douyin)).toBe(link),
);

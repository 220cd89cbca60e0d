import { expect, test, vi } from 'vitest';
import { AppConfig } from '../../core/AppConfig';
import { CommonStore } from '../../core/CommonStore';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { shareSheet } from '../../platform/shareSheet';
import { Toast } from '../popup/Toast';
import { shareLink } from './shareLink';

test('a file of the shop’s own computer goes out under the name that others reach', async () => {
  const visitorUrl = 'http://192.168.1.20:4000';
  stores.commonStore = Object.assign(new CommonStore(), { visitorUrl });
  vi.spyOn(shareSheet, 'isAvailable').mockResolvedValue(true);
  const shared = vi.spyOn(shareSheet, 'shareText').mockResolvedValue();
  await shareLink({ title: 'CG1', url: `${AppConfig.serverUrl}/file/7/CG1.csv` });
  expect(shared).toHaveBeenCalledWith({ title: 'CG1', url: `${visitorUrl}/file/7/CG1.csv` });
});

test.each([
  ['http://localhost:4000/file/7/CG1.csv', 'codeOpensHereOnly'],
  ['http://192.168.1.20:4000/file/7/CG1.csv', 'linkOpensInShopOnly'],
] as const)('who shares %s hears who can’t open it', async (url, limit) => {
  stores.commonStore = new CommonStore();
  vi.spyOn(shareSheet, 'isAvailable').mockResolvedValue(true);
  vi.spyOn(shareSheet, 'shareText').mockResolvedValue();
  const told = vi.spyOn(Toast, 'show').mockReturnValue();
  await shareLink({ title: 'CG1', url });
  expect(told).toHaveBeenLastCalledWith(t(limit), expect.any(Number));
});

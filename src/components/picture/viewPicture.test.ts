import { afterEach, expect, test, vi } from 'vitest';
import { album } from '../../platform/album';
import { permissions } from '../../platform/permissions';
import { AppAlert } from '../popup/AppAlert';
import { saveView } from './viewPicture';

vi.mock('../../platform/captureView', () => ({ captureView: async () => 'file:///card.png' }));

afterEach(() => vi.restoreAllMocks());

test.each([
  ['who allows it finds the picture among his photos', 'granted', 1, 0],
  ['who lets some of his photos be seen can save others', 'limited', 1, 0],
  ['who refuses it is told where to allow it', 'blocked', 0, 1],
] as const)('%s', async (_case, answer, saved, told) => {
  vi.spyOn(permissions, 'request').mockResolvedValue(answer);
  const save = vi.spyOn(album, 'save').mockResolvedValue();
  const alert = vi.spyOn(AppAlert, 'alert').mockReturnValue(undefined as never);
  expect(await saveView({ current: null })).toBe(Boolean(saved));
  expect([save.mock.calls.length, alert.mock.calls.length]).toEqual([saved, told]);
});

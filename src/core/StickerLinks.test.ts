import { Linking } from 'react-native';
import { expect, test, vi } from 'vitest';
import { appLinks } from '../platform/appLinks';
import { StickerLinks } from './StickerLinks';

test('the link that started the application waits for its observer', async () => {
  let open = (_link: { url: string }) => undefined as unknown;
  const link = 'https://market/vxtag/#/link?from=nfc&code=A%2F1';
  vi.spyOn(Linking, 'getInitialURL').mockResolvedValue(link);
  vi.spyOn(Linking, 'addEventListener').mockImplementation((_type, listener) => {
    open = listener;
    return { remove: () => undefined } as ReturnType<typeof Linking.addEventListener>;
  });
  const links = StickerLinks.getInstance();
  await Promise.resolve();
  const forget = vi.spyOn(appLinks, 'forgetInitial').mockReturnValue();
  await Promise.resolve();
  expect(forget, 'a reload before the login opens it too').not.toHaveBeenCalled();
  const codes: string[] = [];
  const observer = ({ code }: { code: string }) => codes.push(code);
  const stop = links.observe(observer);
  expect(forget).toHaveBeenCalledOnce();
  open({ url: 'https://market/vxtag/#/link?code=B' });
  open({ url: 'https://market/other?code=C' });
  stop();
  open({ url: 'https://market/vxtag/#/link?code=D' });
  expect(codes).toEqual(['A/1', 'B']);
});

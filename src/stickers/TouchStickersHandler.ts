import { StackActions } from '@react-navigation/native';
import { ScreenScale } from '../components/theme/ScreenScale';
import { EventBus } from '../core/events/EventBus';
import { againLater } from '../core/loading/loadAgain';
import { navigationRef } from '../navigation/navigationRef';
import { isUnclear } from '../net/isUnclear';
import type { KZError } from '../net/KZError';
import type { Params } from '../net/NetClient';
import { operation, type Rows } from '../net/operation';
import { PasterEventTypes } from './PasterEventTypes';
import { Handler } from './package/Handler';
import type { Sticker, StickerShop } from './Sticker';
import { stickerAddress } from './stickerAddress';

const CHANGES = /^vx-rofa-touchSticker-(bind|save|saveFuncs|saveFunc|collect)$/;

/** Whatever is asked about stickers goes this way: lists, details and figures hear of each change. */
export class TouchStickersHandler extends Handler {
  override async post<Data>({ apiKey, ...params }: Params & { apiKey: string; code?: string }) {
    const ask = operation<Partial<Data>>(apiKey);
    if (!CHANGES.test(apiKey)) return ask(params);
    const tell = () => EventBus.emit(PasterEventTypes.PASTER_REFRESH, { code: params.code });
    try {
      const reply = await ask(params);
      tell();
      return reply;
    } catch (error) {
      // It may have arrived all the same: whoever goes on without trying again sees what is there.
      if (isUnclear(error as KZError)) againLater(async () => tell());
      throw error;
    }
  }

  override bindTouchSticker(params: Params) {
    return this.post({ apiKey: 'vx-rofa-touchSticker-bind', ...params });
  }

  override loadStickerList(params: Params) {
    return this.post<Rows<Sticker>>({ apiKey: 'vx-rofa-touchSticker-list', ...params });
  }

  override loadDetails(params: Params) {
    return this.post<Sticker>({ apiKey: 'vx-rofa-touchSticker-get', ...params });
  }

  override async loadShopList(): Promise<StickerShop[]> {
    const { data } = await this.post<Rows<StickerShop>>({
      apiKey: 'vx-mdm-org-shop-list-forVornexTouchSticker',
      jsonParam: { wrapper: true, flag: 1 },
      pageSize: 0,
    });
    return (data?.rows ?? []).map(({ id, name }) => ({ id, name }));
  }

  /** Shows what customers find, in place of the page that has bound the sticker. */
  override bindSuccessJump(code: string) {
    const page = { url: stickerAddress(code) };
    if (!ScreenScale.isLandscape()) {
      navigationRef.dispatch(StackActions.replace('WebScreen', page));
      return;
    }
    navigationRef.pop();
    navigationRef.navigate('WebScreen', page);
  }
}

import { StackActions } from '@react-navigation/native';
import { navigationRef } from '../../navigation/navigationRef';
import type { Params } from '../../net/NetClient';
import type { Rows } from '../../net/operation';
import type { Sticker, StickerShop } from '../Sticker';

export interface StickerReply<Data = unknown> {
  code?: number;
  data?: Partial<Data>;
}

/** How the package reaches the server and its host. By itself it has neither: nothing is there. */
export class Handler {
  /** One request, with the name of the server's method as `apiKey`. */
  async post<Data>(_params: Params & { apiKey: string }): Promise<StickerReply<Data>> {
    return { code: 0, data: {} };
  }

  async bindTouchSticker(params: Params): Promise<StickerReply> {
    return this.post({ apiKey: 'bind', ...params });
  }

  async loadStickerList(params: Params): Promise<StickerReply<Rows<Sticker>>> {
    return this.post({ apiKey: 'list', ...params });
  }

  async loadDetails(params: Params): Promise<StickerReply<Sticker>> {
    return this.post({ apiKey: 'get', ...params });
  }

  /** The shops to which a sticker can be bound. */
  async loadShopList(): Promise<StickerShop[]> {
    return [];
  }

  /** Shows what comes after a sticker was bound. */
  bindSuccessJump(code: string) {
    navigationRef.dispatch(StackActions.replace('TouchStickerBindSuccess', { code }));
  }
}

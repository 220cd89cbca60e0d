/*
 * Binds the requests about stickers to a handler, so that two sets of pages can use the same calls
 * over different connections. Reading calls unpack the answer and fill in empty lists; the others
 * hand the handler's result on. Errors aren't caught here but reach the caller.
 */
import type { Params } from '../net/NetClient';
import type { Rows } from '../net/operation';
import type { Handler } from './package/Handler';
import type { OwnFunction, Sticker, StickerFigure } from './Sticker';

/**
 * The difference between two states of a sticker's functions, not the new list by itself.
 */
export interface FunctionChanges {
  added: Pick<OwnFunction, 'type' | 'title' | 'subTitle'>[];
  removed: string[];
  /** All that the sticker then has, as far as this version knows them. */
  order: string[];
}

/** What both sets of sticker pages ask, each by its own handler. */
export const stickerOperations = (handler: Handler) => ({
  list: (params: Params) => handler.loadStickerList(params),
  loadShopList: () => handler.loadShopList(),
  bind: (params: { code: string; shopId: number; fromCode?: string }) =>
    handler.bindTouchSticker(params),

  // The list of functions is there even if the answer has none, so callers can go through it
  // without a test.
  async get(code: string): Promise<Sticker> {
    const { data } = await handler.loadDetails({ code });
    return { ...data, funcs: data?.funcs ?? [] } as Sticker;
  },
  rename: (code: string, names: Partial<Pick<Sticker, 'name' | 'subTitle'>>) =>
    handler.post({ apiKey: 'vx-rofa-touchSticker-save', code, ...names }),
  saveFuncs: (code: string, changes: FunctionChanges) =>
    handler.post({ apiKey: 'vx-rofa-touchSticker-saveFuncs', code, ...changes }),
  // The function goes under a key of its own, unlike names and changes above, which are spread
  // into the request beside the code. Being partial, it may carry just some fields.
  saveFunc: (code: string, func: Partial<OwnFunction>) =>
    handler.post({ apiKey: 'vx-rofa-touchSticker-saveFunc', code, func }),
  collect: (order: Params) => handler.post({ apiKey: 'vx-rofa-touchSticker-collect', ...order }),
  async figures(code: string): Promise<StickerFigure[]> {
    const apiKey = 'vx-rofa-touchSticker-stat';
    const { data } = await handler.post<Rows<StickerFigure>>({ apiKey, code });
    return data?.rows ?? [];
  },
});

export type StickerOperations = ReturnType<typeof stickerOperations>;

import type { SlideFilterStore } from '../../components/filter/SlideFilterStore';
import type { CommonGoodsSelectionStore } from './CommonGoodsSelectionStore';

/** A list of goods with what it is narrowed by: pages for many of them begin with that. */
export type NarrowedGoods = CommonGoodsSelectionStore & { readonly panel: SlideFilterStore };

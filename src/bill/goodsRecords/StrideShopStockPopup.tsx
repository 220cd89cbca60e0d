import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { Popup, type PopupHandle, PopupType } from '../../components/popup/Popup';
import type { GoodsItem } from '../../db/GoodsItem';
import { OtherShopsSheet } from './OtherShopsSheet';
import { StrideShopStockStore } from './StrideShopStockStore';
import { showOtherStock } from './showOtherStock';

export interface StrideShopStockHandle {
  show(goodsItem: GoodsItem): void;
}

/** Shows what other shops have of goods. */
export function StrideShopStockPopup({ ref }: { ref?: Ref<StrideShopStockHandle> }) {
  const popup = useRef<PopupHandle>(null);
  const [store] = useState(() => new StrideShopStockStore());
  useImperativeHandle(ref, () => ({
    show(goodsItem) {
      showOtherStock(goodsItem, () => {
        store.setGoodsItem(goodsItem);
        popup.current?.show();
      });
    },
  }));
  return (
    <Popup
      ref={popup}
      popupType={PopupType.BOTTOM}
      width="100%"
      contentBackgroundColor="transparent"
    >
      <OtherShopsSheet store={store} onClose={() => popup.current?.dismiss()} />
    </Popup>
  );
}

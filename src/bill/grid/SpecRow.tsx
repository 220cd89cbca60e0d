import { observer } from 'mobx-react-lite';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { mentionError } from '../../components/popup/mentionError';
import { showError } from '../../components/popup/showError';
import { stores } from '../../core/stores';
import type { BillDetailEditorStore } from './BillDetailEditorStore';
import { confirmReturn } from './confirmReturn';
import { readGoodsBy } from './readGoodsBy';

interface Props {
  store: BillDetailEditorStore;
  spec: 'color' | 'size';
}

/** The colour or the size of a line. A tap chooses another one for it. */
export const SpecRow = observer(function SpecRow({ store, spec }: Props) {
  const { goodsItem } = store.item;
  const { colorIDs, sizeIDs, colorName, sizeName } = goodsItem;
  const { spec1, spec2 } = stores.commonStore;
  const [title, name, ids] =
    spec === 'color' ? [spec1.name, colorName, colorIDs] : [spec2.name, sizeName, sizeIDs];
  // The head of the page says it, too.
  if (!String(ids).includes(',') || store.hasFixedGoods) return null;

  async function choose() {
    const goods = await readGoodsBy(spec, goodsItem);
    const options = goods.map((one) => (spec === 'color' ? one.colorName : one.sizeName) ?? '');
    ActionSheet.showActionSheetWithOptions({ title, options }, (index) =>
      store.changeGoods(goods[index], confirmReturn).catch(mentionError),
    );
  }

  return (
    <>
      <ListViewTextArrowCell
        title={title}
        value={name}
        tapHandler={() => choose().catch(showError)}
      />
      <SeparatorLine />
    </>
  );
});

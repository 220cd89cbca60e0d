import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useBillEditorPage } from '../../bill/editorPage/useBillEditorPage';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ShopBillEditor } from './ShopBillEditor';
import type { ShopBillSession } from './ShopBillSession';
import { type TransfersEditorParams, TransfersEditorSession } from './TransfersEditorSession';

/** Sends goods to another shop, or asks one of the chain for them. */
export const TransfersBillEditor = observer(function TransfersBillEditor(
  props: ScreenProps<TransfersEditorParams | undefined>,
) {
  const { navigation, route } = props;
  const [editor] = useState(() => new TransfersEditorSession(navigation, route));
  const leave = useBillEditorPage(editor, props);
  return (
    <ShopBillEditor
      editor={editor as unknown as ShopBillSession}
      route={route}
      onBack={leave}
      shopTitle={t(editor.store.isMoveGoods ? 'targetShop' : 'transferInShop')}
    />
  );
});

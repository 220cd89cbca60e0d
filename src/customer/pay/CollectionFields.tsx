import { observer } from 'mobx-react-lite';
import { View } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { t } from '../../core/texts/i18n';
import type { CollectionStore } from './CollectionStore';

/** What the shop lets a customer off. */
export const CollectionFields = observer(function CollectionFields(props: {
  store: CollectionStore;
}) {
  const { store } = props;
  if (!store.mayLetOff && !store.favorMoney) return null;
  return (
    <View style={{ marginTop: 10 }}>
      <FormEditorCell
        title={t('favorMoney')}
        type="num"
        needRound
        isMoney
        readOnly={!store.mayLetOff}
        value={store.favorMoney || ''}
        placeholder="0"
        onType={(text) => store.setFavorMoney(text)}
        onValueChange={(text) => store.setFavorMoney(text)}
      />
    </View>
  );
});

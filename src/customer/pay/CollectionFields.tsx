import { observer } from 'mobx-react-lite';
import { View } from 'react-native';
import { PayOffer } from '../../bill/paying/PayOffer';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { plus } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { CollectionStore } from './CollectionStore';

/** What the shop lets a customer off. */
export const CollectionFields = observer(function CollectionFields(props: {
  store: CollectionStore;
}) {
  const { store } = props;
  const { restToWipe, favorMoney } = store;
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
      {restToWipe || (favorMoney && !store.isEdit) ? (
        <View style={{ alignItems: 'center' }}>
          <PayOffer
            isTaken={!restToWipe}
            text={`${t('letOff')} ${moneyText(restToWipe)}`}
            onPress={() => store.setFavorMoney(String(plus(favorMoney, restToWipe)))}
          />
        </View>
      ) : null}
    </View>
  );
});

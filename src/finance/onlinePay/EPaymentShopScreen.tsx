/*
 * Shows the shop step of the application: two photos, the address and the owner's phone. The
 * address is edited on a screen of its own, which gets the same EPaymentStore and enters the
 * result there, so this observer shows it on return. Shop photos aren't read for text as cards
 * are, so no fault is passed to StepPage.
 */
import { observer } from 'mobx-react-lite';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AuthImageType, AuthInfoType, AuthSaveType, type EPaymentStore } from './EPaymentStore';
import { StepField } from './StepField';
import { StepPage } from './StepPage';
import { StepPhotos } from './StepPhotos';

/** The shop: how it looks, where it is, and under which number its owner is reached. */
export const EPaymentShopScreen = observer(function EPaymentShopScreen({
  navigation,
  route,
}: ScreenProps<{ store: EPaymentStore }>) {
  const { store } = route.params;
  return (
    <StepPage navigation={navigation} store={store} step={AuthSaveType.SHOP}>
      <StepPhotos
        store={store}
        photos={[
          { type: AuthImageType.SHOP_IMG, title: 'shopFrontPhoto' },
          { type: AuthImageType.SHOP_INSIDE_IMG, title: 'shopInsidePhoto' },
        ]}
      />
      <FormEditorCell
        title={t('shopAddress')}
        value={store.subMchData.subMchAddress}
        placeholder={t('pleaseSelect')}
        onPress={() => navigation.navigate('EPaymentAddressScreen', { store })}
        showSeparator
      />
      <StepField store={store} infoType={AuthInfoType.PHONE} title="ownerPhone" type="phone" />
    </StepPage>
  );
});

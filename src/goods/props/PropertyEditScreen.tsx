import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { FormScroll } from '../../components/form/FormScroll';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { RemarkView } from '../../components/form/RemarkView';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { fieldHint } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PriceIntegerMethod } from '../prices/PriceIntegerMethod';
import { factorOf, PriceRatioSection } from '../prices/PriceRatioSection';
import { RoundingRuleSection } from '../prices/RoundingRuleSection';
import { GoodPropsType } from './GoodPropsType';
import { PropertyForm } from './PropertyForm';
import type { PropsEntry } from './PropsEntry';
import { propertyKinds } from './propertyKinds';

interface Params {
  /** The entry to edit; without one a new entry is added. */
  item?: Partial<PropsEntry>;
  onSaveCb?: () => void;
  /** The editor has closed. */
  onAddResult?: () => void;
}

interface Props extends ScreenProps<Params | undefined> {
  type: GoodPropsType;
}

/** A brand without any price factor is nearly always a mistake where prices follow from brands. */
const confirmNoFactors = () =>
  new Promise<boolean>((resolve) => {
    AppAlert.alert(t('hint'), t('openProvincialAgencyMode'), [
      { text: t('cancel'), onPress: () => resolve(false) },
      { text: t('continueSave'), onPress: () => resolve(true) },
    ]);
  });

/** Adds a unit, brand, material or style, or changes one. */
export const PropertyEditScreen = observer(function PropertyEditScreen(props: Props) {
  const { navigation, route, type } = props;
  const { item, onSaveCb, onAddResult } = route.params ?? {};
  const [form] = useState(() => new PropertyForm(type, item));
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => form.hasChanges });
  const { title, addTitle, editTitle } = propertyKinds[type];
  const isBrand = type === GoodPropsType.brand;

  useEffect(() => () => onAddResult?.(), [onAddResult]);

  function save() {
    const { priceIntegerMethod, mantissa } = form.priceRate;
    if (!form.name.trim()) Toast.show(t('addCheckTips'));
    else if (isBrand && priceIntegerMethod === PriceIntegerMethod.Custom && mantissa === '') {
      Toast.show(t('notSetMantissa'));
    } else {
      form.save(() => {
        navigation.goBack();
        onSaveCb?.();
      }, confirmNoFactors);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(form.isNew ? addTitle : editTitle)}
        onLeftClickHandler={leave}
        enableBackToHome="ask"
      />
      <DuoContentSafeAreaView>
        <FormScroll>
          <SeparatorLine height={10} transparent />
          <FormEditorCell
            required
            title={t('name')}
            value={form.name}
            placeholder={fieldHint(t(title))}
            maxLength={30}
            onValueChange={(name) => form.change({ name })}
          />
          {form.isNew ? null : (
            <FormSwitchCell
              title={t('isStartUse')}
              value={form.isInUse}
              editable={!form.isDefaultUnit}
              onValueChange={(isInUse) =>
                isBrand ? form.switchAtOnce(isInUse) : form.change({ isInUse })
              }
            />
          )}
          {type === GoodPropsType.unit ? (
            <FormSwitchCell
              title={t('default')}
              value={form.isDef}
              editable={!form.isDefaultUnit}
              hintMessage={form.isDefaultUnit ? t('defaultUnitStays') : undefined}
              onValueChange={(isDef) => form.change({ isDef })}
            />
          ) : null}
          {isBrand && stores.commonStore.enableProvinceProxy ? <BrandPrices form={form} /> : null}
          <SeparatorLine height={10} transparent />
          <RemarkView value={form.rem} onChangeText={(rem) => form.change({ rem })} />
        </FormScroll>
        <FormFooter title={t('save')} onPress={save} />
        <CustomKeyboardToolbar />
      </DuoContentSafeAreaView>
    </Page>
  );
});

const BrandPrices = observer(function BrandPrices({ form }: { form: PropertyForm }) {
  const purchasePrice = { codeValue: 0, codeName: t('purchasePrice') };
  return (
    <>
      <PriceRatioSection
        basis={t('basedOnTagPrice')}
        priceRate={form.priceRate}
        availablePriceList={[purchasePrice, ...stores.priceTypeStore.availablePriceList]}
        onRatioChange={(key, percent) => form.changePriceRate({ [key]: factorOf(percent) })}
      />
      <RoundingRuleSection
        integerMethod={form.priceRate.priceIntegerMethod}
        onMethodChange={(priceIntegerMethod) => form.changePriceRate({ priceIntegerMethod })}
        priceRate={form.priceRate}
        onCustomPriceChange={(mantissa) => form.changePriceRate({ mantissa })}
      />
    </>
  );
});

import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { FormRadioCell } from '../../components/form/FormRadioCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PriceIntegerMethod } from '../prices/PriceIntegerMethod';
import { MallPriceRuleEditItem } from './MallPriceRuleEditItem';
import type { MallPriceRuleStore } from './MallPriceRuleStore';
import { mallRoundingMethods } from './mallRounding';

interface Props extends Pick<ScreenProps, 'navigation' | 'route'> {
  store: MallPriceRuleStore;
  title: string;
  onSaved?: () => void;
}

const NAMES = {
  [PriceIntegerMethod.Round]: 'round',
  [PriceIntegerMethod.Ceil]: 'roundUp',
  [PriceIntegerMethod.Floor]: 'roundDown',
} as const;

/** Edits how a mall price follows from a price of the shop. */
export const MallPriceForm = observer(function MallPriceForm(props: Props) {
  const { navigation, route, store, title, onSaved } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.isTouched });

  async function save() {
    if (!store.localPriceTypeName) {
      Toast.show(t('priceSel'));
      return;
    }
    try {
      await withLoading(() => store.save());
      Toast.success(t('saveSuccess'));
      onSaved?.();
      navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={title} onLeftClickHandler={leave} />
      <DuoContentSafeAreaView style={styles.page}>
        <SeparatorLine height={10} transparent />
        <MallPriceRuleEditItem
          {...store.dataSource}
          onPriceTypeChange={(codeValue) => store.onPriceTypeChange(codeValue)}
          onPercentChange={(factor) => store.onPercentChange(factor)}
          onPlusChanged={(amount) => store.onPlusChanged(amount)}
        />
        <SeparatorLine height={10} transparent />
        <FormSwitchCell
          title={t('roundMallPrice')}
          value={store.openRound}
          onValueChange={(isOn) => store.onOpenRoundChange(isOn)}
        />
        {store.openRound ? (
          <FormRadioCell
            title={t('roundingRule')}
            selectedItem={store.priceIntegerMethod}
            options={mallRoundingMethods.map((method) => ({
              ...{ key: method, title: t(NAMES[method as keyof typeof NAMES]) },
            }))}
            onValueChanged={(method) => store.onOpenRoundMethodChange(method)}
          />
        ) : null}
        <ConfirmButton style={styles.save} text={t('save')} onClick={save} />
      </DuoContentSafeAreaView>
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    save: { margin: 16 },
  });
}

import { observer } from 'mobx-react-lite';
import { StyleSheet } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { RadioList } from '../../components/picker/RadioList';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { PriceIntegerMethod } from '../prices/PriceIntegerMethod';
import { RoundingMethodOption } from '../prices/RoundingRuleSection';
import { MallPriceRuleEditItem } from './MallPriceRuleEditItem';
import type { MallPriceRuleStore } from './MallPriceRuleStore';
import { mallRoundingMethods } from './mallRounding';

interface Props extends Pick<ScreenProps, 'navigation' | 'route'> {
  store: MallPriceRuleStore;
  title: string;
  onSaved?: () => void;
}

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
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={title} onLeftClickHandler={leave} />
      <DuoContentSafeAreaView>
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
          <RadioList
            style={styles.options}
            value={store.priceIntegerMethod}
            onValueChanged={(_index, method) =>
              store.onOpenRoundMethodChange(method as PriceIntegerMethod)
            }
          >
            {mallRoundingMethods.map((method) => (
              <RoundingMethodOption key={method} method={method} />
            ))}
          </RadioList>
        ) : null}
        <FormFooter text={t('save')} onClick={save} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    options: {
      marginTop: 1,
      paddingLeft: 16,
      paddingRight: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
  });
}

import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { TabsView } from '../../components/filter/TabsView';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { DiscountCell } from '../../components/form/DiscountCell';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { Touchable } from '../../components/form/Touchable';
import { AppAlert } from '../../components/popup/AppAlert';
import { ModalManager } from '../../components/popup/ModalManager';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { BatchEditState } from './BatchEditState';
import { ExecType, faultTexts, type GoodsRule } from './goodsRule';

interface Props {
  onValueChanged: (rule: Pick<GoodsRule, 'execType' | 'execNum'>) => void;
}

const KEY = 'BatchEditView';

/** Gives many goods the same discount, or the same price. Whoever opened it closes it. */
export const BatchEditView = Object.assign(
  observer(function BatchEditView({ onValueChanged }: Props) {
    const styles = withPropsStyles(useTheme(), getStyles);
    const [state] = useState(() => new BatchEditState());
    const isDiscount = state.execType === ExecType.discount;
    const Cell = isDiscount ? DiscountCell : FormEditorCell;
    const tabs = [
      { key: 'discount', type: ExecType.discount, item: { title: t('setDiscount') } },
      { key: 'price', type: ExecType.price, item: { title: t('setDiscountPrice') } },
    ];

    function confirm() {
      endEditing();
      const { rule, num } = state;
      if (rule) onValueChanged(rule);
      else if (num > 0) Toast.show(t(faultTexts[state.execType]));
      else AppAlert.alert(t('pleaseSet') + t(isDiscount ? 'discount' : 'price'));
    }

    return (
      <View style={styles.sheet}>
        <View style={styles.header}>
          <Text style={styles.title}>{t('allSet')}</Text>
          <Touchable
            style={styles.cancel}
            hitSlop={10}
            accessibilityRole="button"
            onPress={() => ModalManager.shared().hide(KEY)}
          >
            <Text style={styles.cancelText}>{t('cancel')}</Text>
          </Touchable>
        </View>
        <TabsView
          items={tabs}
          activeItemIndex={tabs.findIndex(({ type }) => type === state.execType)}
          onTabItemClick={(_index, { type }) => {
            endEditing();
            state.setType(type);
          }}
        />
        <View style={styles.gap} />
        <Cell
          key={state.execType}
          type="num"
          title={t(isDiscount ? 'discount' : 'discountPrice')}
          placeholder={t(isDiscount ? 'inputDiscount' : 'inputDiscountPrice')}
          value={state.num || ''}
          onValueChange={(text) => {
            if (state.type(text)) return;
            Toast.show(t(faultTexts[state.execType]));
            return { errorMessage: t(faultTexts[state.execType]), echoValue: state.num || '' };
          }}
        />
        <ConfirmButton style={styles.confirm} text={t('confirm')} onPress={confirm} />
      </View>
    );
  }),
  {
    show: (props: Props) =>
      ModalManager.shared().show(<BatchEditView {...props} />, { key: KEY, position: 'bottom' }),
  },
);

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    sheet: { height: 350, backgroundColor: colors.qk_primaryBackgroundColor },
    header: {
      height: 44,
      alignItems: 'center',
      justifyContent: 'center',
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
    },
    title: text.heading,
    cancel: { position: 'absolute', right: 20 },
    cancelText: text.label,
    gap: { height: 10 },
    confirm: { marginTop: 'auto', marginHorizontal: 24, marginBottom: 40 },
  });
}

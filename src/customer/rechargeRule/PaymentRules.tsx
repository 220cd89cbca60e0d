import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import {
  PayMode,
  PayMoneyRoundMode,
  PayPriority,
  PayType,
  type StoredPayRule,
} from '../../bill/StoredPayRules';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormFooter } from '../../components/form/FormFooter';
import { FormScroll } from '../../components/form/FormScroll';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { useReading } from '../../components/list/useReading';
import { Radio } from '../../components/picker/Radio';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import type { StoredPayRuleStore } from './StoredPayRuleStore';

interface Choice {
  title: TextKey;
  value: number;
  options: [value: number, title: TextKey][];
  onChange: (value: number) => void;
}

const MODES: Choice['options'] = [
  [PayMode.MergePay, 'mergePay'],
  [PayMode.SeparatePay, 'separatePay'],
];
const TYPES: Choice['options'] = [
  [PayType.CustomAmount, 'customAmount'],
  [PayType.ByReceivableRatio, 'ratioDeduction'],
  [PayType.ByFixedAmount, 'fixedDeduction'],
];
const PRIORITIES: Choice['options'] = [
  [PayPriority.Gift, 'preferGift'],
  [PayPriority.StoreValue, 'preferPrincipal'],
];

/** One of the two kinds of money, with the fields of the rule that are about it. */
interface PayWay {
  title: TextKey;
  tip: TextKey;
  type: 'storeValuePayMode' | 'giftPayMode';
  value: 'storeValuePayValue' | 'giftPayValue';
  round: 'storeValuePayMoneyRoundMode' | 'giftPayMoneyRoundMode';
}

const WAYS: PayWay[] = [
  {
    title: 'storedPrincipalPayment',
    tip: 'customInputPrincipalAmount',
    type: 'storeValuePayMode',
    value: 'storeValuePayValue',
    round: 'storeValuePayMoneyRoundMode',
  },
  {
    title: 'giftPayment',
    tip: 'customInputGiftAmount',
    type: 'giftPayMode',
    value: 'giftPayValue',
    round: 'giftPayMoneyRoundMode',
  },
];

/** How a customer's stored money pays for what he buys. */
export const PaymentRules = observer(function PaymentRules(props: { store: StoredPayRuleStore }) {
  const { store } = props;
  const { rule } = store;
  const styles = withPropsStyles(useTheme(), getStyles);

  const { unread } = useReading(async () => {
    if (!store.rule) await store.load();
  });

  async function save() {
    endEditing();
    try {
      await withLoading(() => store.save());
      Toast.success(t('saveSuccess'));
    } catch (error) {
      showError(error);
    }
  }

  if (!rule) return unread;
  return (
    <View style={styles.page}>
      <FormScroll>
        <ChoiceRow
          title="storedValuePaymentMethod"
          value={rule.payMode}
          options={MODES}
          onChange={(payMode) => store.change({ payMode })}
        />
        {rule.payMode === PayMode.SeparatePay ? (
          <>
            {WAYS.map((way) => (
              <Way key={way.type} way={way} rule={rule} store={store} />
            ))}
            <ChoiceRow
              title="payPriority"
              value={rule.payPriority}
              options={PRIORITIES}
              onChange={(payPriority) => store.change({ payPriority })}
            />
          </>
        ) : (
          <MergePaySection />
        )}
      </FormScroll>
      <FormFooter text={t('save')} onClick={save} />
    </View>
  );
});

/** How one purse for both kinds of money is emptied. */
function MergePaySection() {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.explained}>
      <Text style={styles.title}>{t('mergePayRuleTitle')}</Text>
      <Text style={styles.subTitle}>{t('principalDeductionRule')}</Text>
      <Text style={styles.formula}>{t('principalDeductionFormula')}</Text>
      <Text style={styles.subTitle}>{t('bonusDeductionRule')}</Text>
      <Text style={styles.formula}>{t('bonusDeductionFormula')}</Text>
      <Text style={styles.example}>{t('mergePayExample')}</Text>
    </View>
  );
}

interface WayProps {
  way: PayWay;
  rule: StoredPayRule;
  store: StoredPayRuleStore;
}

const Way = observer(function Way({ way, rule, store }: WayProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const type = rule[way.type];
  const isShare = type === PayType.ByReceivableRatio;
  return (
    <View>
      <ChoiceRow
        title={way.title}
        value={type}
        options={TYPES}
        onChange={(value) => store.change({ [way.type]: value })}
      />
      {type === PayType.CustomAmount ? <Text style={styles.tip}>{t(way.tip)}</Text> : null}
      {isShare || type === PayType.ByFixedAmount ? (
        <FormEditorCell
          title={t(isShare ? 'deductionShare' : 'deductionAmount')}
          type="num"
          value={rule[way.value] || ''}
          placeholder="0"
          valSubfix={isShare ? '%' : stores.commonStore.curMoneyUnit}
          onValueChange={(text) => store.change({ [way.value]: text })}
          showSeparator
        />
      ) : null}
      {isShare ? <Text style={styles.tip}>{t('ratioDeductionTips')}</Text> : null}
      {isShare ? (
        <FormSwitchCell
          title={t('roundShareDown')}
          value={rule[way.round] === PayMoneyRoundMode.Floor}
          onValueChange={(isOn) =>
            store.change({ [way.round]: isOn ? PayMoneyRoundMode.Floor : PayMoneyRoundMode.None })
          }
        />
      ) : null}
    </View>
  );
});

function ChoiceRow({ title, value, options, onChange }: Choice) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.choice}>
      <Text style={styles.title}>{t(title)}</Text>
      <Radio
        containerStyle={styles.options}
        options={options.map(([key, name]) => ({ value: key, label: t(name) }))}
        value={value}
        onChange={(next) => onChange(Number(next))}
      />
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1 },
    choice: {
      marginTop: 10,
      paddingHorizontal: 20,
      paddingVertical: 12,
      gap: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: text.value,
    options: { flexWrap: 'wrap', rowGap: 10 },
    tip: { ...text.note, paddingHorizontal: 20, paddingVertical: 10 },
    explained: {
      marginTop: 10,
      gap: 6,
      padding: 20,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    subTitle: { ...text.value, marginTop: 8 },
    formula: text.body,
    example: { ...text.note, marginTop: 10 },
  });
}

import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { CloseIcon } from '../../../components/form/CloseIcon';
import { Touchable } from '../../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { spaced } from '../../../core/texts/punctuation';
import { AccountsTypes } from '../../AccountsTypes';
import { PayModeUtl } from '../../payment/PayModeUtl';
import type { BillPayingScreenStore } from '../BillPayingScreenStore';

const colorOf = ({ colors }: Theme, chanId?: number) => {
  if (chanId === AccountsTypes.ALIPAY) return colors.qk_blueColor;
  if (chanId === AccountsTypes.WECHAT) return colors.qk_greenColor;
  return colors.qk_secondaryInfoColor;
};

const hitSlop = { top: 0, left: 10, right: 10, bottom: 20 };

/** All that pays the bill, each to be taken back. */
export const PaymentChips = observer(function PaymentChips(props: { page: BillPayingScreenStore }) {
  const { page } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const isPaying = ({ value }: { value: number }) => value > 0;
  // What a rule deducts has its switch.
  const stored = page.customPayModels.filter(
    (model) => isPaying(model) && PayModeUtl.isCustomAmount(model.payMode),
  );
  const accounts = page.bill.accounts.items.filter(isPaying);
  const { otherWays } = page.bill.accounts;
  if (!stored.length && !accounts.length && !otherWays.length) return null;

  return (
    <View style={styles.chips}>
      {stored.map((model) => (
        <Chip
          key={model.type}
          title={model.title}
          money={model.value}
          // What nobody has said comes off his balance in any case.
          onRemove={page.isSaid(model) ? () => page.payStored(model, 0) : undefined}
        />
      ))}
      {accounts.map((item) => (
        <Chip
          key={item.account.id}
          title={item.account.name}
          chanId={item.account.chanId}
          money={item.value}
          onRemove={() => page.setAmount(item, 0)}
        />
      ))}
      {otherWays.map(({ accountId, money, vxCaption }) => (
        <Chip key={accountId} title={vxCaption?.accountId ?? ''} money={Math.abs(money)} />
      ))}
    </View>
  );
});

interface ChipProps {
  title: string;
  chanId?: number;
  money: number;
  /** Without it, the money stays. */
  onRemove?: () => void;
}

function Chip({ title, chanId, money, onRemove }: ChipProps) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const color = colorOf(theme, chanId);
  return (
    <View style={[styles.chip, { backgroundColor: `${color}22` }]}>
      <Text style={[styles.text, { color }]} numberOfLines={1}>
        {title + t('colon') + moneyText(money)}
      </Text>
      {onRemove ? (
        <Touchable
          style={styles.close}
          hitSlop={hitSlop}
          accessibilityRole="button"
          accessibilityLabel={spaced(t('delete'), title)}
          onPress={onRemove}
        >
          <CloseIcon size={16} />
        </Touchable>
      ) : null}
    </View>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    chips: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 12,
    },
    chip: { height: 32, justifyContent: 'center', paddingHorizontal: 12, borderRadius: 6 },
    text: texts(theme).note,
    close: { position: 'absolute', top: -8, right: -8 },
  });
}

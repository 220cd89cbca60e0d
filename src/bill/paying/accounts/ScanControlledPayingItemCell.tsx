import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { Text, type TextInput, TouchableOpacity, View } from 'react-native';
import { AmountField } from '../../../components/form/AmountField';
import { Touchable } from '../../../components/form/Touchable';
import { AccountIcon } from '../../../components/icons/AccountIcon';
import type { AccountIconType } from '../../../components/icons/AccountIcons';
import { useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import type { PayItem } from '../../payment/payItems';
import { payingRowStyles } from '../payingRowStyles';
import { EmptyAmountPress, typeOver } from './EmptyAmountPress';

interface Props {
  title: string;
  iconType: AccountIconType;
  item: PayItem;
  placeholder: string;
  /** The account collects by scanning the customer's code, which the shop may have closed. */
  scanPayAccount?: boolean;
  /** Money can go out, too. */
  canBeNegative?: boolean;
  /** Works out the change for the customer. */
  onCalculate?: () => void;
  onChange: (amount: number) => void;
  onChangeEnd: () => void;
  /** Gives `true` where an amount is to be typed. */
  onTitlePress: () => unknown;
  /** An empty amount is pressed, before somebody types there. */
  onAmountPress: () => void;
}

/** An account and what is paid to it. A tap on its name puts the amount due there. */
export const ScanControlledPayingItemCell = observer(function ScanControlledPayingItemCell(
  props: Props,
) {
  const { title, iconType, item, placeholder, scanPayAccount, onCalculate, onAmountPress } = props;
  const styles = withPropsStyles(useTheme(), payingRowStyles);
  const field = useRef<TextInput>(null);
  const isClosed = Boolean(scanPayAccount && stores.commonStore.scanPayClosed);
  const givesChange = onCalculate && item.value > 0;

  function pressTitle() {
    if (props.onTitlePress() === true) typeOver(field);
  }

  return (
    <View style={[styles.row, isClosed && { opacity: 0.5 }]}>
      {item.value > 0 ? <View style={styles.paying} /> : null}
      <TouchableOpacity
        style={styles.left}
        disabled={isClosed}
        accessibilityRole="button"
        onPress={pressTitle}
      >
        <AccountIcon iconType={iconType} />
        <Text style={styles.title}>{title}</Text>
      </TouchableOpacity>
      {/* Away from the digits: whoever taps these means the amount. */}
      {givesChange ? (
        <Touchable style={styles.press} accessibilityRole="button" onPress={onCalculate}>
          <Text style={styles.link}>{t('giveChange')}</Text>
        </Touchable>
      ) : null}
      <View style={styles.value}>
        <AmountField
          ref={field}
          title={item.account.name}
          style={{ flex: 1 }}
          value={item.value}
          placeholder={isClosed ? t('accountUnavailable') : placeholder}
          editable={!isClosed}
          canBeNegative={props.canBeNegative}
          onChange={props.onChange}
          onEnd={props.onChangeEnd}
        />
        {item.value || isClosed ? null : <EmptyAmountPress field={field} onPress={onAmountPress} />}
      </View>
    </View>
  );
});

import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { HighlightText } from '../../components/form/HighlightText';
import { Touchable } from '../../components/form/Touchable';
import { Tick } from '../../components/icons/Tick';
import { FLOATING_ROOM } from '../../components/list/floatingRoom';
import { RowTitle, RowWithButtons } from '../../components/list/RowWithButtons';
import { SwipeRow } from '../../components/list/SwipeRow';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { figureText } from '../../core/texts/figureText';
import { HIDDEN } from '../../core/texts/hidden';
import { type TextKey, t } from '../../core/texts/i18n';
import type { Customer } from '../CustomerApiSvc';
import { callCustomer, writeToCustomer } from '../callParty';
import { customerMoney } from '../customerMoney';
import { getBirthdayStr } from '../file/customerProperties';
import type { CustomerRecordStore } from './CustomerRecordStore';

interface Props {
  store: CustomerRecordStore;
  item: Customer;
  onPress: () => void;
  /** Puts him out of use, or in use again. */
  onSwitch?: () => void;
}

/** A customer in the list: who he is, how he is reached, and what stands between him and the shop. */
export const CustomerItemCell = observer(function CustomerItemCell(props: Props) {
  const { store, item, onPress, onSwitch } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const { vipColors, useScore } = stores.commonStore;
  const level = vipColors[Math.min(item.rank ?? 0, vipColors.length - 1)];
  const isChosen = store.ticked.has(item);
  const isOff = item.flag !== 1;
  const [balance, ...others] = customerMoney(item);
  // What only some have comes last: the rest stands below each other in all rows.
  const figures: { title: TextKey; value: string }[] = [
    balance,
    ...(useScore ? [{ title: 'score' as const, value: figureText(item.score ?? 0) }] : []),
    ...others,
  ];
  const actions = onSwitch
    ? [
        {
          text: t(isOff ? 'startUse' : 'stopUsing'),
          onPress: onSwitch,
        },
      ]
    : [];
  const Row = store.isBatchEditing ? TouchableOpacity : RowWithButtons;
  const action = store.isBatchEditing
    ? {
        accessibilityRole: 'checkbox' as const,
        'aria-checked': isChosen,
        onPress: () => store.ticked.toggle(item),
      }
    : { onPress };
  const name = (
    <HighlightText
      style={[styles.name, isOff && styles.off]}
      numberOfLines={1}
      text={item.userName}
      keyword={store.searchToken}
      isName
    />
  );

  return (
    <SwipeRow rightActions={store.isBatchEditing ? [] : actions}>
      <Row style={styles.card} {...action}>
        {store.isBatchEditing ? <Tick isOn={isChosen} /> : null}
        <View style={styles.content}>
          <View style={styles.line}>
            {store.isBatchEditing ? (
              name
            ) : (
              <RowTitle style={styles.titleButton} onPress={onPress}>
                {name}
              </RowTitle>
            )}
            {item.vxCaption?.rank ? (
              <Text style={styles.rank}>
                <Text aria-hidden style={{ color: level?.[theme.isDark ? 1 : 0] }}>
                  {'● '}
                </Text>
                {item.vxCaption.rank}
              </Text>
            ) : null}
            {item.svip ? <Text style={styles.paid}>{item.svip.name}</Text> : null}
            {isOff ? <Text style={styles.rank}>{t('stopped')}</Text> : null}
          </View>
          <View style={[styles.line, styles.contact]}>
            <HighlightText
              style={styles.phone}
              text={item.mobile ?? HIDDEN}
              keyword={store.searchToken}
            />
            {store.showsBirthdays ? (
              <Text style={styles.phone}>{`${t('birthday')} ${getBirthdayStr(item)}`}</Text>
            ) : null}
            {store.isBatchEditing || !item.mobile ? null : (
              <View style={styles.line}>
                <SmallButton title={t('callPhone')} onPress={() => callCustomer(item.mobile)} />
                <SmallButton title={t('sms')} onPress={() => writeToCustomer(item.mobile)} />
              </View>
            )}
          </View>
          <View style={styles.figures}>
            {figures.map(({ title, value }) => (
              <View key={title} style={styles.figure}>
                <Text style={styles.title}>{t(title)}</Text>
                <Text style={[styles.value, isOff && styles.off]} numberOfLines={1}>
                  {value}
                </Text>
              </View>
            ))}
          </View>
        </View>
      </Row>
    </SwipeRow>
  );
});

export function SmallButton({ title, onPress }: { title: string; onPress: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable hitSlop={8} accessibilityRole="button" onPress={onPress}>
      <Text style={styles.button}>{title}</Text>
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingVertical: 14,
      paddingHorizontal: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    content: { flex: 1, gap: 8 },
    line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    contact: { flexWrap: 'wrap', marginRight: FLOATING_ROOM - 16 },
    titleButton: { flexShrink: 1 },
    name: { ...text.name, flexShrink: 1, color: colors.qk_primaryInfoColor },
    off: { color: colors.qk_tertiaryInfoColor },
    paid: { ...text.tag, color: '#6B4A12', backgroundColor: '#F6DFA6' },
    rank: text.tag,
    phone: { ...text.body, marginRight: 4 },
    button: {
      ...text.note,
      paddingHorizontal: 10,
      paddingVertical: 3,
      borderRadius: 12,
      borderWidth: 1,
      borderColor: colors.qk_primaryBorderColor,
      color: colors.qk_secondaryInfoColor,
    },
    figures: { flexDirection: 'row', gap: 12 },
    figure: { flexBasis: '31%', flexShrink: 1, gap: 2 },
    title: { ...text.caption, color: colors.qk_tertiaryInfoColor },
    value: { ...text.body, fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}

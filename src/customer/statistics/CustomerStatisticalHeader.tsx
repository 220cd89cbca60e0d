import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { known } from '../../components/list/ListBaseStore';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { figureText } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CustomerPicture } from '../CustomerPicture';
import { callCustomer } from '../callParty';
import { customerMoney } from '../customerMoney';
import type { CustomerDetailsStore } from '../file/CustomerDetailsStore';
import { explainBalance } from '../file/explainBalance';
import { showMemberCard } from '../file/showMemberCard';

interface Props {
  file: CustomerDetailsStore;
  navigation: ScreenProps['navigation'];
  isReadOnly?: boolean;
}

/** Who it is, what he has, and how the shop calls him. */
export const CustomerStatisticalHeader = observer(function CustomerStatisticalHeader(props: Props) {
  const { file, navigation, isReadOnly } = props;
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const { custItem, custBSItem, mobile, hasPoints } = file;
  if (!custItem) return null;
  const { userCust, labels = [] } = custItem;
  const chooseLabels = () =>
    navigation.navigate('ChooseCustomerLabel', { customerLabelData: labels, id: userCust.id });

  return (
    <View style={styles.header}>
      <View style={styles.who}>
        <CustomerPicture customer={userCust} isReadOnly={isReadOnly} />
        <View style={styles.lines}>
          <View style={styles.line}>
            <Text style={styles.name} numberOfLines={1}>
              {userCust.userName}
            </Text>
            {Number(userCust.vipFlag) ? <Text style={styles.tag}>{t('member')}</Text> : null}
            {custBSItem ? (
              <Touchable
                hitSlop={10}
                accessibilityRole="button"
                accessibilityLabel={t('vipCard')}
                onPress={() => showMemberCard(userCust.id, custBSItem, isReadOnly)}
              >
                <IconFont name="ic_vip_card" size={18} color={theme.colors.qk_primaryColor} />
              </Touchable>
            ) : null}
          </View>
          {mobile ? (
            <Touchable
              hitSlop={10}
              accessibilityRole="button"
              onPress={() => callCustomer(userCust.mobile)}
            >
              <Text style={styles.phone}>{mobile}</Text>
            </Touchable>
          ) : null}
          <Touchable
            style={styles.line}
            hitSlop={6}
            accessibilityRole="button"
            accessibilityLabel={t('balance')}
            onPress={() => explainBalance(file)}
          >
            {hasPoints ? (
              <Text
                style={styles.note}
              >{`${t('score')} ${figureText(known(custBSItem, custBSItem?.score))}`}</Text>
            ) : null}
            {customerMoney(custBSItem ?? {}).map(({ title, value }) => (
              <Text key={title} style={styles.note}>{`${t(title)} ${value}`}</Text>
            ))}
          </Touchable>
        </View>
      </View>
      <View style={styles.labels}>
        {labels.map(({ id, labelName }) => (
          <Text key={id} style={styles.tag}>
            {labelName}
          </Text>
        ))}
        {isReadOnly ? null : (
          <Touchable hitSlop={10} accessibilityRole="button" onPress={chooseLabels}>
            <Text style={[styles.tag, styles.add]}>
              {labels.length ? '+' : `+${t('editCustomerLabel')}`}
            </Text>
          </Touchable>
        )}
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    header: { padding: 16, gap: 12, backgroundColor: colors.qk_secondaryBackgroundColor },
    who: { flexDirection: 'row', alignItems: 'center', gap: 16 },
    lines: { flex: 1, gap: 8 },
    line: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    name: { ...text.title, flexShrink: 1 },
    phone: text.link,
    note: text.note,
    labels: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
    tag: text.tag,
    add: { color: colors.qk_primaryColor },
  });
}

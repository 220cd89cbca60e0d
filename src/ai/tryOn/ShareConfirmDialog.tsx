import { useContext, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { times } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import { AiTryOnApi, type TryOnConfig } from './AiTryOnApi';
import { formatCost } from './aiTryOnUtils';
import { Stepper } from './Stepper';

interface Asked {
  /** Gets how many try-ons the share allows, and how many of them each customer. */
  onConfirm: (most: number, mostPerCustomer: number) => void;
  onRecharge: () => void;
}

interface Props extends Asked {
  config: TryOnConfig;
  balance: number;
}

const MOST = 10;
const MOST_PER_CUSTOMER = 3;

/** How often the shared goods may be tried on, and what that can cost. */
function Dialog({ config, balance, onConfirm, onRecharge }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const popup = useContext(PopupContext);
  const { bottom } = useSafeAreaInsets();
  const [most, setMost] = useState(MOST);
  const [mostPerCustomer, setMostPerCustomer] = useState(MOST_PER_CUSTOMER);
  const primary = theme.colors.qk_primaryColor;
  const { price } = config;
  const cost = times(most, price);
  const isShort = cost > balance;

  function changeMost(value: number) {
    setMost(value);
    setMostPerCustomer(Math.min(mostPerCustomer, value));
  }

  const close = (then?: () => void) => popup.close().then(then);

  const limits = [
    ['aiTryOnLimit', 'aiTryOnLimitNote', most, changeMost],
    [
      'aiTryOnLimitEach',
      'aiTryOnLimitEachNote',
      mostPerCustomer,
      (value: number) => setMostPerCustomer(Math.min(value, most)),
    ],
  ] as const;

  return (
    <View style={[styles.sheet, { paddingBottom: bottom + 16 }]}>
      <View style={styles.header}>
        <Text style={styles.title}>{t('aiTryOnShareSettings')}</Text>
        <Touchable role="button" aria-label={t('close')} hitSlop={12} onPress={() => close()}>
          <IconFont name="ic_close2" size={22} color={theme.colors.qk_tertiaryInfoColor} />
        </Touchable>
      </View>
      {config.serviceFlag === 0 ? (
        <Text style={styles.warning}>{t('aiTryOnNoPictures')}</Text>
      ) : null}
      <View style={styles.cost}>
        <View style={styles.line}>
          <View>
            <Text style={styles.note}>{t('aiTryOnMostCost')}</Text>
            <Text style={styles.figure}>
              {formatCost(cost)}
              <Text style={styles.unit}> {t('aiTryOnCredits')}</Text>
            </Text>
          </View>
          <Text style={styles.note}>{`${most} × ${formatCost(price)}`}</Text>
        </View>
        <View style={[styles.line, styles.balance]}>
          <Text style={styles.note}>{t('aiTryOnBalance', { num: formatCost(balance) })}</Text>
          <Touchable role="button" hitSlop={10} onPress={() => close(onRecharge)}>
            <Text style={styles.link}>{t('aiTryOnRecharge')}</Text>
          </Touchable>
        </View>
      </View>
      {limits.map(([title, note, value, onChange], index) => (
        <View key={title} style={[styles.limit, index > 0 && styles.next]}>
          <View style={styles.texts}>
            <Text style={styles.label}>{t(title)}</Text>
            <Text style={styles.note}>{t(note)}</Text>
          </View>
          <Stepper value={value} onChange={onChange} primary={primary} title={t(title)} />
        </View>
      ))}
      {isShort ? <Text style={styles.warning}>{t('aiTryOnShort')}</Text> : null}
      <View style={styles.buttons}>
        <Touchable role="button" style={styles.cancel} onPress={() => close()}>
          <Text style={styles.label}>{t('cancel')}</Text>
        </Touchable>
        <ConfirmButton
          style={styles.confirm}
          text={t('aiTryOnShare')}
          disabled={isShort}
          onClick={() => close(() => onConfirm(most, mostPerCustomer))}
        />
      </View>
    </View>
  );
}

export const ShareConfirmDialog = {
  /** Opens with the price and the credits of this moment. */
  async ask(asked: Asked) {
    const [config, account] = await withLoading(() =>
      Promise.all([AiTryOnApi.fetchConfig(), AiTryOnApi.fetchAccount()]),
    );
    PopupHost.show(<Dialog {...asked} config={config.data} balance={account.data.balance} />, {
      maskClosable: true,
      animation: true,
      unique: true,
      animationIn: 'slideInUp',
      animationOut: 'slideOutDown',
      containerStyle: { justifyContent: 'flex-end', backgroundColor: '#00000073' },
    });
  },
};

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const hairline = StyleSheet.hairlineWidth;
  return StyleSheet.create({
    sheet: {
      width: '100%',
      maxWidth: 640,
      alignSelf: 'center',
      padding: 16,
      borderTopLeftRadius: 16,
      borderTopRightRadius: 16,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    header: {
      minHeight: 32,
      marginBottom: 12,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
    },
    title: text.title,
    cost: { padding: 14, borderRadius: 12, backgroundColor: colors.qk_noticeBackgroundColor },
    line: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'flex-end',
      justifyContent: 'space-between',
    },
    balance: {
      marginTop: 10,
      paddingTop: 10,
      borderTopWidth: hairline,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    figure: { ...text.figure, marginTop: 4 },
    unit: text.note,
    note: text.note,
    link: text.link,
    limit: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 14 },
    next: { borderTopWidth: hairline, borderTopColor: colors.qk_primaryBorderColor },
    texts: { flex: 1, gap: 4 },
    label: text.name,
    warning: { ...text.body, marginBottom: 8, color: colors.qk_orangeColor },
    buttons: { flexDirection: 'row', gap: 12, marginTop: 8 },
    cancel: {
      flex: 1,
      height: 44,
      borderRadius: 22,
      borderWidth: 1,
      borderColor: colors.qk_secondaryButtonBorderColor,
      alignItems: 'center',
      justifyContent: 'center',
    },
    confirm: { flex: 2 },
  });
}

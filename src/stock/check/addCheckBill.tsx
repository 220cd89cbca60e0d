import { useContext } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { AppConfig } from '../../core/AppConfig';
import { hasMakerPages } from '../../core/market/hasMakerPages';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { ownedNavigation } from '../../duo/ownedNavigation';
import { NavigationUtl } from '../../navigation/NavigationUtl';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CheckPlanDetailStore } from './CheckPlanDetailStore';

type Navigation = ScreenProps['navigation'];

/** A planned check counts the whole shop or large parts of it, a quick one what is at hand. */
export function addCheckBill(navigation: Navigation) {
  const chooser = <CheckChooser navigation={ownedNavigation(navigation)} />;
  PopupHost.show(chooser, { maskClosable: false, unique: true });
}

function CheckChooser({ navigation }: { navigation: Navigation }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);

  async function open(name: string, params?: object) {
    await popup.close();
    navigation.navigate(name, params);
  }

  /** Whoever counts what is at hand needs no plan of his own, but the count belongs to one. */
  async function countAtOnce() {
    await popup.close();
    try {
      const { val, billNo } = await withLoading(() => stores.checkEditorStore.beginQuickCheck());
      const store = new CheckPlanDetailStore(val, { billNo, date: DateUtl.dateStr() });
      navigation.navigate('CheckPlanDetailScreen', { store });
    } catch (error) {
      showError(error);
    }
  }

  const kinds = [
    { key: 'planCheck', begin: () => open('CheckPlanEditor', NavigationUtl.put(navigation)) },
    { key: 'quickCheckBill', begin: countAtOnce },
  ] as const;
  return (
    <View style={styles.box}>
      <Text role="heading" style={styles.title}>
        {t('chooseCheckKind')}
      </Text>
      {kinds.map(({ key, begin }) => (
        <TouchableOpacity
          key={key}
          role="button"
          aria-label={t(key)}
          style={styles.kind}
          onPress={begin}
        >
          <View style={styles.texts}>
            <Text style={styles.name}>{t(key)}</Text>
            <Text style={styles.description}>{t(`${key}Hint`)}</Text>
          </View>
          <IconFont name="ic_arrow_10" size={12} color={colors.qk_quaternaryInfoColor} />
        </TouchableOpacity>
      ))}
      <View style={styles.footer}>
        {hasMakerPages() ? (
          <Touchable
            role="button"
            hitSlop={8}
            onPress={() =>
              open('WebScreen', { url: `${AppConfig.commonWebDocUrl}helpCenter/stockCheck` })
            }
          >
            <Text style={styles.help}>{t('helpDoc')}</Text>
          </Touchable>
        ) : (
          <View />
        )}
        <Touchable role="button" hitSlop={8} onPress={() => popup.close()}>
          <Text style={styles.cancel}>{t('cancel')}</Text>
        </Touchable>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      width: 320,
      maxWidth: '100%',
      padding: 20,
      gap: 12,
      borderRadius: 16,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.amount, marginBottom: 4, fontWeight: '600' },
    kind: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      padding: 14,
      borderRadius: 12,
      backgroundColor: colors.qk_quaternaryBackgroundColor,
    },
    texts: { flex: 1, gap: 4 },
    name: { ...text.name, fontWeight: '500' },
    description: text.note,
    footer: { flexDirection: 'row', justifyContent: 'space-between', marginTop: 4 },
    help: { ...text.label, color: colors.qk_blueColor },
    cancel: text.label,
  });
}

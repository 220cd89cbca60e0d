import { NavigationContext } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { useContext, useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { t } from '../../core/texts/i18n';
import type { ShopTemplate } from '../../print/Print3TemplateManager';
import { PrintManager } from '../../print/PrintManager';
import { autoGenPrintConfig, checkPrinterState, type PrinterRow } from '../../print/printerSetup';
import { PrintTestView } from './PrintTestView';

const manager = () => PrintManager.shared().print3TemplateManager;
const templates = () => manager().templates ?? [];

const templateOf =
  ({ code, mac }: PrinterRow) =>
  (template: ShopTemplate) =>
    code ? template.code === code : Boolean(mac) && template.printerMac === mac;

const isWaiting = (row: PrinterRow) => !templates().some(templateOf(row));

/** One after the other: each is set up, and may print its first paper. */
async function setUp(rows: PrinterRow[], isHere: () => boolean) {
  // An earlier press may have done more than it could tell.
  await withLoading(() => manager().loadTemplate());
  for (const row of rows.filter(isWaiting)) {
    if (!isHere()) return;
    const { btPassword } = await withLoading(() => autoGenPrintConfig(row));
    const template = templates().find(templateOf(row));
    if (template && isHere()) await PrintTestView.show({ template, btPassword });
  }
}

/** Whoever uses no printer here may have had enough of it. */
const isHidden = () =>
  LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys.HIDE_PRINTER_SIGN_GUIDE) === '1';

/** Says that the shop has printers which can't print yet, as nobody set them up. */
export const PrinterStateCheckView = observer(function PrinterStateCheckView() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const page = useContext(NavigationContext);
  const [found, setFound] = useState<PrinterRow[]>([]);

  useEffect(() => {
    if (isHidden()) return;
    // The list below tells if the server doesn't answer.
    checkPrinterState().then(
      (rows) => setFound(rows ?? []),
      () => undefined,
    );
  }, []);

  const isHere = () => page?.isFocused() !== false;
  const waiting = found.filter(isWaiting);
  if (!waiting.length) return null;
  return (
    <View style={styles.bar}>
      <Text style={styles.text} numberOfLines={1}>
        {t('printersToSetUp', { count: waiting.length })}
      </Text>
      <DebouncedTouchable
        style={styles.button}
        hitSlop={8}
        accessibilityRole="button"
        onPress={() => setUp(waiting, isHere).catch(showError)}
      >
        <Text style={styles.text}>{t('setUpPrinters')}</Text>
      </DebouncedTouchable>
    </View>
  );
});

// Dark on amber, which is the same in both themes.
const INK = '#1f2328';

function getStyles(theme: Theme) {
  return StyleSheet.create({
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 12,
      height: 40,
      paddingHorizontal: 16,
      backgroundColor: '#FFB433',
    },
    text: { ...texts(theme).note, flexShrink: 1, color: INK },
    button: {
      flexShrink: 0,
      minHeight: 26,
      justifyContent: 'center',
      paddingHorizontal: 12,
      borderWidth: 1,
      borderRadius: 13,
      borderColor: INK,
    },
  });
}

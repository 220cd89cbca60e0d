/*
 * Draws the row that names the device being set up: icon, id, model and a status tag. As a MobX
 * observer it redraws when observable values it reads from the setup or the session change.
 * deviceStatus turns both into one text key and an online flag, which decides the tag's colour.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { StatusTag } from '../../components/list/StatusTag';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { CloudDeviceSetup } from './CloudDeviceSetup';
import { deviceStatus } from './deviceStatus';

/** Which device is set up, and whether it is on the network. */
export const DeviceCard = observer(function DeviceCard({ setup }: { setup: CloudDeviceSetup }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { session, isPrinter, isContextChanged } = setup;
  // An empty id or model is shown as '-', just like a missing one. The scanner list passes an
  // empty model when the status names none, and the second line then ends in '· -'.
  const { deviceId, model } = session.input;
  // The changed context is passed separately because the setup keeps it, not the session.
  const status = deviceStatus(session, isContextChanged);
  return (
    <View style={styles.card}>
      <IconFont
        name={isPrinter ? 'danju-dayin2' : 'zhifu-saomaqiang'}
        size={24}
        color={colors.qk_primaryColor}
      />
      <View style={styles.texts}>
        <View style={styles.line}>
          <Text style={styles.name} numberOfLines={1}>
            {deviceId || '-'}
          </Text>
          {isPrinter ? null : (
            <Text style={styles.role}>{t('cloudNetConfigScannerCurrentRole')}</Text>
          )}
        </View>
        <Text style={styles.note} numberOfLines={1}>
          {`${t(isPrinter ? 'cloudPrinter' : 'cloudBarcodeScanner')} · ${model || '-'}`}
        </Text>
      </View>
      <StatusTag text={t(status.text)} status={status.isOnline ? 'success' : 'default'} />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // A long id shrinks and is cut to one line, while the role label beside it keeps its width.
  return StyleSheet.create({
    card: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      padding: 16,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    texts: { flex: 1, gap: 4 },
    line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    name: { ...text.name, flexShrink: 1, fontWeight: '500' },
    role: text.tag,
    note: text.note,
  });
}

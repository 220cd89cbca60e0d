/*
 * Turns a printer's status into one short word in green or red, taken from the current theme.
 */
import { Text } from 'react-native';
import { useTheme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { CloudDeviceStatus } from '../cloud/CloudDeviceStore';

/** Whether a cloud printer hears of new papers. */
export function PrinterStatus({ status }: { status: string }) {
  const theme = useTheme();
  // Only an exact match counts as online; a status of any other kind is shown as offline, in red.
  const isOnline = status === CloudDeviceStatus.ONLINE;
  const color = isOnline ? theme.colors.qk_greenColor : theme.colors.qk_redColor;
  return (
    <Text style={[texts(theme).note, { color }]}>
      {t(isOnline ? 'onlineStatus' : 'offlineStatus')}
    </Text>
  );
}

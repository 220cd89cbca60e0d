import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { StatusTag } from '../../components/list/StatusTag';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';
import { stores } from '../../core/stores';
import {
  type CloudDevice,
  CloudDeviceStatus,
  type CloudDeviceStore,
} from '../cloud/CloudDeviceStore';
import {
  isCloudScannerPrivacyEnabled,
  maskCloudScannerMobile,
  maskCloudScannerShopName,
} from '../cloud/privacy';
import { isCloudDeviceOccupied } from '../cloud/scannerRules';

interface Props {
  store: CloudDeviceStore;
  device: CloudDevice;
  onRemove: () => void;
  onToggle: () => void;
}

/** One cloud scanner: whether it is on, and who works with it. */
export const ScannerInfoCell = observer(function ScannerInfoCell(props: Props) {
  const { store, device, onRemove, onToggle } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { code, name, mqttStatus, params } = device;
  const isOnline = mqttStatus === CloudDeviceStatus.ONLINE;
  const isOccupied = isCloudDeviceOccupied(params);
  const isPrivate = isCloudScannerPrivacyEnabled(
    stores.commonStore.tenantParams.rofa_cloud_scan_gun_privacy,
  );
  const holder = [
    maskCloudScannerShopName(params?.shopName ?? '', isPrivate),
    maskCloudScannerMobile(params?.mobile ?? '', isPrivate),
  ];
  return (
    <View style={styles.card}>
      <View style={styles.texts}>
        <View style={styles.line}>
          <Text style={styles.name} numberOfLines={1}>
            {name || code}
          </Text>
          <StatusTag
            text={t(isOnline ? 'deviceOnline' : 'deviceOffline')}
            status={isOnline ? 'success' : 'default'}
          />
        </View>
        <Text style={styles.note}>{code}</Text>
        {isOccupied ? <Text style={styles.note}>{holder.filter(Boolean).join('  ')}</Text> : null}
      </View>
      <TouchableOpacity
        style={styles.button}
        accessibilityRole="button"
        accessibilityLabel={`${t(store.isInScope(device) ? 'releaseScanner' : 'useScanner')} ${code}`}
        onPress={onToggle}
      >
        <Text style={styles.buttonText}>
          {t(store.isInScope(device) ? 'releaseScanner' : 'useScanner')}
        </Text>
      </TouchableOpacity>
      <Touchable
        hitSlop={10}
        accessibilityRole="button"
        accessibilityLabel={`${t('delete')} ${code}`}
        onPress={onRemove}
      >
        <IconFont name="ic_delete" size={18} color={colors.qk_tertiaryInfoColor} />
      </Touchable>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      padding: 14,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    texts: { flex: 1, gap: 4 },
    line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    name: text.value,
    note: text.note,
    button: {
      height: 32,
      justifyContent: 'center',
      paddingHorizontal: 14,
      borderRadius: 16,
      borderWidth: 1,
      borderColor: colors.qk_primaryColor,
    },
    buttonText: { ...text.note, color: colors.qk_primaryColor },
  });
}

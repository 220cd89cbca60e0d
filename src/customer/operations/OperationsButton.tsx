import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import {
  GradientColors,
  type Theme,
  useTheme,
  withPropsStyles,
} from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventName } from '../../core/EventName';
import { Features } from '../../core/Features';
import { t } from '../../core/i18n';
import { PermissionSvc } from '../../core/PermissionSvc';
import { track } from '../../core/track';
import type { ScreenProps } from '../../navigation/ScreenProps';

/** Floats over the list of customers, and leads to the crowds among them. */
export function OperationsButton({ navigation }: Pick<ScreenProps, 'navigation'>) {
  const styles = withPropsStyles(useTheme(), getStyles);

  function open() {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.customer.operations)) return;
    track(EventName.UA_CUSTOMER, { step: '客户运营' });
    navigation.navigate('CustomerOperationsScreen');
  }

  return (
    <TouchableOpacity style={styles.button} accessibilityRole="button" onPress={open}>
      <LinearGradient {...GradientColors.red} style={StyleSheet.absoluteFill} />
      <IconFont name="kehuyunying-qianlikehu" size={18} color="#FFFFFF" />
      <Text style={styles.text}>{t('customerOperations')}</Text>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    button: {
      position: 'absolute',
      right: 15,
      bottom: 80,
      height: 40,
      paddingHorizontal: 14,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      borderRadius: 20,
      overflow: 'hidden',
      boxShadow: '0 2px 8px #00000033',
    },
    text: { ...texts(theme).note, color: '#FFFFFF' },
  });
}

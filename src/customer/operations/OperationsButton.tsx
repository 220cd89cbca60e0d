/*
 * Draws a round-the-clock entry to the customer operations screen as an icon with a short text. A
 * press runs through the check of the right, then the usage event, then the navigation, in that
 * order.
 */
import { StyleSheet, TouchableOpacity } from 'react-native';
import { WithTextIcon } from '../../components/icons/WithTextIcon';
import { useTheme } from '../../components/theme/ThemeKit';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { EventName } from '../../core/usage/EventName';
import { track } from '../../core/usage/track';
import type { ScreenProps } from '../../navigation/ScreenProps';

/** Floats over the list of customers, and leads to the crowds among them. */
export function OperationsButton({ navigation }: Pick<ScreenProps, 'navigation'>) {
  const { gradientColor } = useTheme().colors;

  function open() {
    // Stops here without the right, so a refused press is neither tracked as a use nor leads to
    // the screen.
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.customer.operations)) return;
    track(EventName.UA_CUSTOMER, { step: '客户运营' });
    navigation.navigate('CustomerOperationsScreen');
  }

  return (
    <TouchableOpacity
      style={styles.place}
      accessibilityRole="button"
      accessibilityLabel={t('customerOperations')}
      onPress={open}
    >
      <WithTextIcon
        backgroundColor={gradientColor}
        name="kehuyunying-qianlikehu"
        text={t('operationsShort')}
        viewSize={60}
        size={24}
      />
    </TouchableOpacity>
  );
}

/**
 * Taken out of the layout, so the list keeps its full height beneath it; the place counts from the
 * edges of the parent.
 */
const styles = StyleSheet.create({
  place: { position: 'absolute', right: 15, bottom: 80 },
});

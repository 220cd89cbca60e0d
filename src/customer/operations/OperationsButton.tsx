import { StyleSheet, TouchableOpacity } from 'react-native';
import { WithTextIcon } from '../../components/icons/WithTextIcon';
import { EventName } from '../../core/EventName';
import { Features } from '../../core/Features';
import { t } from '../../core/i18n';
import { PermissionSvc } from '../../core/PermissionSvc';
import { track } from '../../core/track';
import type { ScreenProps } from '../../navigation/ScreenProps';

/** Floats over the list of customers, and leads to the crowds among them. */
export function OperationsButton({ navigation }: Pick<ScreenProps, 'navigation'>) {
  function open() {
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
        name="kehuyunying-qianlikehu"
        text={t('operationsShort')}
        viewSize={60}
        size={24}
      />
    </TouchableOpacity>
  );
}

const styles = StyleSheet.create({
  place: { position: 'absolute', right: 15, bottom: 80 },
});

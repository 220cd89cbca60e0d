import { useContext, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PickerSheet } from '../../../components/picker/PickerSheet';
import { SlideModal } from '../../../components/picker/SlideModal';
import { Wheel } from '../../../components/picker/Wheel';
import { PopupContext } from '../../../components/popup/ModalContainer';
import { t } from '../../../core/texts/i18n';

interface TimeZone {
  id: string;
  name: string;
}

interface Props {
  zones: TimeZone[];
  chosen: string;
  onConfirm: (zone: TimeZone) => void;
}

/** Chooses where a shop stands, from west to east. */
export const TimeZonePicker = {
  show: (props: Props) => SlideModal.show(<Sheet {...props} />, { slideModalType: 'bottom' }),
};

function Sheet({ zones, chosen, onConfirm }: Props) {
  const popup = useContext(PopupContext);
  const [id, setId] = useState(chosen);
  return (
    <PickerSheet
      title={t('timeZone')}
      leftText={t('cancel')}
      rightText={t('confirm')}
      onLeft={() => popup.close()}
      onRight={async () => {
        await popup.close();
        const zone = zones.find((one) => one.id === id);
        if (zone) onConfirm(zone);
      }}
    >
      <View style={styles.wheel}>
        <Wheel
          options={zones.map(({ id: value, name: label }) => ({ value, label }))}
          value={id}
          onChange={setId}
        />
      </View>
    </PickerSheet>
  );
}

const styles = StyleSheet.create({ wheel: { flexDirection: 'row' } });

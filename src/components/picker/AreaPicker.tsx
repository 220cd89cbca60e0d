import { useContext, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { knownRegions } from '../../core/parameters/systemLoaders';
import { isChineseLocale, t } from '../../core/texts/i18n';
import { keyboard } from '../../platform/keyboard';
import { PopupContext } from '../popup/ModalContainer';
import { ScreenScale } from '../theme/ScreenScale';
import { PickerSheet } from './PickerSheet';
import { type Region, resolveArea } from './resolveArea';
import { SlideModal } from './SlideModal';
import { Wheel } from './Wheel';

export interface AreaPickerOptions {
  /** The names chosen so far: province, city, district. */
  selectedValue?: string[];
  /** Leaves out provinces that have no city. */
  hideWithoutCity?: boolean;
  onConfirm: (names: string[]) => void;
}

const levels = ['province', 'city', 'district'];

export async function loadAreas({ hideWithoutCity }: Pick<AreaPickerOptions, 'hideWithoutCity'>) {
  const all = await knownRegions<Region>();
  return hideWithoutCity ? all.filter(({ children }) => children?.length) : all;
}

/** Chooses province, city and district. A page that can stand in a pane takes `useAreaPicker`. */
export const AreaPicker = {
  async show({ selectedValue = [], hideWithoutCity, onConfirm }: AreaPickerOptions) {
    keyboard.dismiss();
    const regions = await loadAreas({ hideWithoutCity });
    SlideModal.show(<AreaSheet {...{ regions, selectedValue, onConfirm }} />, {
      slideModalType: 'bottom',
    });
  },
};

/** Parcels need the Chinese name, which not everybody can read. */
const shownName = ({ label, latin }: Region) =>
  latin && !isChineseLocale() ? `${latin} ${label}` : label;

interface SheetProps extends Pick<AreaPickerOptions, 'onConfirm'> {
  regions: Region[];
  selectedValue: string[];
}

export function AreaSheet({ regions, selectedValue, onConfirm }: SheetProps) {
  const popup = useContext(PopupContext);
  const [names, setNames] = useState(selectedValue);
  const columns = resolveArea(regions, names);
  return (
    <PickerSheet
      title={t('selectArea')}
      leftText={t('cancel')}
      rightText={t('confirm')}
      onLeft={() => popup.close()}
      onRight={async () => {
        await popup.close();
        onConfirm(columns.map(({ chosen }) => chosen));
      }}
    >
      <View style={styles.wheels}>
        {columns.map(({ options, chosen }, level) => (
          <Wheel
            key={levels[level]}
            testID={`wheel-${levels[level]}`}
            options={options.map((place) => ({ value: place.label, label: shownName(place) }))}
            value={chosen}
            itemStyle={!isChineseLocale() && styles.bothNames}
            onChange={(name) =>
              setNames([...columns.slice(0, level).map((column) => column.chosen), name])
            }
          />
        ))}
      </View>
    </PickerSheet>
  );
}

const styles = StyleSheet.create({
  wheels: { flexDirection: 'row' },
  bothNames: { fontSize: ScreenScale.fontSize(13), paddingHorizontal: 4 },
});

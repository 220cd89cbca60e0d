/*
 * Opens a sheet from the bottom with a grid of months and hands the confirmed one to the caller. A
 * tap in the grid changes a draft inside the sheet, and confirming passes that on.
 */
import { useState } from 'react';
import { MonthGrid } from '../../components/picker/MonthGrid';
import { PickerSheet } from '../../components/picker/PickerSheet';
import { SlideModal } from '../../components/picker/SlideModal';
import { t } from '../../core/texts/i18n';

interface Props {
  /** Such as "2026-03". */
  month: string;
  onOk: (month: string) => void;
  onDismiss: () => void;
}

function MonthSheet({ month, onOk, onDismiss }: Props) {
  // Starts with the given month, so confirming without a tap returns it unchanged.
  const [chosen, setChosen] = useState(month);
  return (
    <PickerSheet
      title={t('selectDate')}
      leftText={t('cancel')}
      rightText={t('confirm')}
      onLeft={onDismiss}
      onRight={() => onOk(chosen)}
    >
      <MonthGrid chosen={chosen} onChoose={setChosen} />
    </PickerSheet>
  );
}

/** Lets the user turn to another month. */
export function openMonthPicker(month: string, onChoose: (month: string) => void) {
  const sheet = SlideModal.show(
    <MonthSheet
      month={month}
      onOk={async (chosen) => {
        // The caller hears of the choice after the sheet has closed, so whatever it opens or loads
        // does not run into the closing.
        await sheet.close();
        onChoose(chosen);
      }}
      onDismiss={() => sheet.close()}
    />,
    { slideModalType: 'bottom' },
  );
}

import { observer } from 'mobx-react-lite';
import { type ReactElement, useContext, useEffect, useState } from 'react';
import { FlatList } from 'react-native';
import { PopupContext } from '../popup/ModalContainer';
import { showError } from '../popup/showError';
import { ChosenSheet } from './ChosenSheet';
import { EmptyView } from './EmptyView';
import type { Ticked } from './Ticked';
import { WaitingSign } from './WaitingSign';

export interface TickedRows<Row> {
  ticked: Ticked<Row>;
  /** Draws a row as the list does. */
  renderItem: (info: { item: Row; index: number }) => ReactElement | null;
  /** Reads the ticked rows where some of them were never listed. */
  loadRows?: () => Promise<Row[]>;
}

/** The ticked rows of all searches. They stay listed until the sheet closes, to be ticked again. */
export const TickedSheet = observer(function TickedSheet(props: TickedRows<unknown>) {
  const { ticked, renderItem, loadRows } = props;
  const popup = useContext(PopupContext);
  const [rows, setRows] = useState(loadRows ? undefined : ticked.rows);

  useEffect(() => {
    loadRows?.().then(setRows, (error) => {
      showError(error);
      popup.close();
    });
  }, [loadRows, popup]);

  return (
    <ChosenSheet num={ticked.size} onClear={() => ticked.clear()}>
      {rows ? (
        <FlatList
          data={rows}
          keyExtractor={(row) => ticked.keyOf(row)}
          keyboardShouldPersistTaps="handled"
          ListEmptyComponent={EmptyView}
          renderItem={renderItem}
        />
      ) : (
        <WaitingSign />
      )}
    </ChosenSheet>
  );
});

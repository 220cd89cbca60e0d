import { observer } from 'mobx-react-lite';
import { type ReactElement, useContext, useEffect, useState } from 'react';
import {
  ActivityIndicator,
  FlatList,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '../../core/i18n';
import { counted } from '../../core/punctuation';
import { DebouncedTouchable } from '../form/DebouncedTouchable';
import { PopupContext } from '../popup/ModalContainer';
import { showError } from '../popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import { EmptyView } from './EmptyView';
import type { Ticked } from './Ticked';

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
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const { width, height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const [rows, setRows] = useState(loadRows ? undefined : ticked.rows);

  useEffect(() => {
    loadRows?.().then(setRows, (error) => {
      showError(error);
      popup.close();
    });
  }, [loadRows, popup]);

  return (
    <View style={[styles.sheet, { width, height: height * 0.7, paddingBottom: bottom }]}>
      <View style={styles.header}>
        <DebouncedTouchable accessibilityRole="button" onPress={() => ticked.clear()}>
          <Text style={styles.button}>{t('clear')}</Text>
        </DebouncedTouchable>
        <Text style={styles.title}>{t('alreadySel') + counted(ticked.size)}</Text>
        <DebouncedTouchable accessibilityRole="button" onPress={() => popup.close()}>
          <Text style={styles.button}>{t('close')}</Text>
        </DebouncedTouchable>
      </View>
      {rows ? (
        <FlatList
          data={rows}
          keyExtractor={(row) => ticked.keyOf(row)}
          keyboardShouldPersistTaps="handled"
          ListEmptyComponent={EmptyView}
          renderItem={renderItem}
        />
      ) : (
        <ActivityIndicator style={styles.waiting} />
      )}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    sheet: {
      maxWidth: 640,
      borderTopLeftRadius: 12,
      borderTopRightRadius: 12,
      overflow: 'hidden',
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    header: {
      height: 44,
      paddingHorizontal: 16,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: texts(theme).name,
    button: { ...texts(theme).link, lineHeight: 44 },
    waiting: { margin: 40 },
  });
}

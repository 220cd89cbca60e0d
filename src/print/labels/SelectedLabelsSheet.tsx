import { observer } from 'mobx-react-lite';
import { useContext, useState } from 'react';
import { FlatList, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { PopupContext } from '../../components/popup/ModalContainer';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';
import { counted } from '../../core/punctuation';
import type { ChosenLabels } from './ChosenLabels';
import { TagPrinItemView } from './TagPrinItemView';

interface Props {
  chosen: ChosenLabels;
}

const Gap = () => <SeparatorLine height={5} transparent />;

/** What gets labels, from all searches. A row stays until the sheet closes, to be chosen again. */
export const SelectedLabelsSheet = observer(function SelectedLabelsSheet({ chosen }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const { width, height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const [rows] = useState(() => chosen.selectedDatasource);
  return (
    <View style={[styles.sheet, { width, height: (height * 2) / 3, paddingBottom: bottom }]}>
      <View style={styles.header}>
        <Text style={styles.title}>{t('alreadySel') + counted(chosen.printNumMap.size)}</Text>
        <DebouncedTouchable accessibilityRole="button" onPress={() => popup.close()}>
          <Text style={styles.button}>{t('close')}</Text>
        </DebouncedTouchable>
      </View>
      <FlatList
        data={rows}
        keyExtractor={({ key }) => key}
        keyboardShouldPersistTaps="handled"
        ItemSeparatorComponent={Gap}
        ListEmptyComponent={<Text style={styles.empty}>{t('pleaseSelectNeedPrintGoods')}</Text>}
        renderItem={({ item }) => <TagPrinItemView row={item} chosen={chosen} />}
      />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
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
    title: text.name,
    button: { ...text.link, lineHeight: 44 },
    empty: { ...text.body, margin: 40, textAlign: 'center' },
  });
}

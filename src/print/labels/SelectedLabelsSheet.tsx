import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { FlatList, StyleSheet, Text } from 'react-native';
import { ChosenSheet } from '../../components/list/ChosenSheet';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { ChosenLabels } from './ChosenLabels';
import { TagPrintItemView } from './TagPrintItemView';

interface Props {
  chosen: ChosenLabels;
}

const Gap = () => <SeparatorLine height={5} transparent />;

/** What gets labels. A row stays until the sheet closes, to be chosen again. */
export const SelectedLabelsSheet = observer(function SelectedLabelsSheet({ chosen }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [rows] = useState(() => chosen.selectedDatasource);
  return (
    <ChosenSheet num={chosen.printNumMap.size}>
      <FlatList
        data={rows}
        keyExtractor={({ key }) => key}
        keyboardShouldPersistTaps="handled"
        ItemSeparatorComponent={Gap}
        ListEmptyComponent={<Text style={styles.empty}>{t('pleaseSelectNeedPrintGoods')}</Text>}
        renderItem={({ item }) => <TagPrintItemView row={item} chosen={chosen} />}
      />
    </ChosenSheet>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    empty: { ...texts(theme).body, margin: 40, textAlign: 'center' },
  });
}

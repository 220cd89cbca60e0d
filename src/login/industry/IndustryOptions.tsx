/*
 * Loads the industries into the shared industrySelectionStore and draws them as a radio group.
 * Which option is marked and what a tap does are left to the parent, through chosen and onChoose.
 * Only the failure of the load is local state, because the store passes it to a callback and does
 * not keep it.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { EmptyView } from '../../components/list/EmptyView';
import { WaitingSign } from '../../components/list/WaitingSign';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import type { KZError } from '../../net/KZError';
import type { IndustryItem } from './IndustrySelectionStore';

interface Props {
  chosen?: IndustryItem | null;
  onChoose: (option: IndustryItem) => void;
}

/** All industries, of which one is marked. */
export const IndustryOptions = observer(function IndustryOptions({ chosen, onChoose }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { industrySelectionStore } = stores;
  const [failure, setFailure] = useState<KZError>();

  // Serves both the first load and the reload button. It returns nothing, as an effect must: a
  // returned promise would be taken for a cleanup function.
  function load() {
    // Clears the old failure first, so that a retry leaves the error view and shows the waiting
    // sign or the list again.
    setFailure(undefined);
    industrySelectionStore.loadList(undefined, setFailure);
  }
  useEffect(load, []);

  // Checked before the list, so a failed load shows its message even when the store still holds
  // industries from an earlier one.
  if (failure) return <EmptyView containReload desc={failure.message} onReloadHandler={load} />;
  if (!industrySelectionStore.list.length) {
    return <WaitingSign />;
  }
  return (
    <View role="radiogroup" style={styles.grid}>
      {industrySelectionStore.list.map((option) => {
        // With nothing chosen the right side is undefined, which equals no code, so no option is
        // marked.
        const isChosen = option.code === chosen?.code;
        return (
          <TouchableOpacity
            key={option.code}
            accessibilityRole="radio"
            aria-checked={isChosen}
            style={[styles.option, isChosen && styles.chosen]}
            onPress={() => onChoose(option)}
          >
            <Text style={[styles.name, isChosen && styles.chosenName]}>{option.name}</Text>
            {isChosen && <IconFont name="ic_success" size={18} color={colors.qk_primaryColor} />}
          </TouchableOpacity>
        );
      })}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  // The 45% basis makes two columns. At a width of 400, two options of 180 and the gap of 12 take
  // 372, and flexGrow shares the remaining 28, giving 194 each. The last of an odd number grows
  // over the whole line.
  return StyleSheet.create({
    grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
    option: {
      flexGrow: 1,
      flexBasis: '45%',
      height: 64,
      paddingHorizontal: 16,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      borderWidth: 1,
      borderRadius: 12,
      borderColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    chosen: {
      borderColor: colors.qk_primaryColor,
      backgroundColor: colors.qk_tertiaryNoticeBackgroundColor,
    },
    name: { ...text.name, flexShrink: 1 },
    chosenName: { fontWeight: '600', color: colors.qk_primaryColor },
  });
}

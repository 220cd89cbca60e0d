/*
 * Draws a group of colours or sizes as a title row with chips below it, and the line of entries
 * chosen so far. The parts hold no state of their own: the caller says what is chosen, and taps go
 * back to it through callbacks. Which callbacks are given also decides which buttons appear and
 * whether a chip can be tapped. The chips of a group first pass a filter by their state of use,
 * while the chosen line shows whatever it is given.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { SpecEntry, SpecGroup } from './ColorSizeStore';

/** Which entries of a group are shown. */
export const ShowType = { inUse: 1, stopped: 2, all: 3 } as const;
/**
 * The type has the name of the constant, so one import brings both; it stands for the values 1, 2
 * and 3.
 */
export type ShowType = (typeof ShowType)[keyof typeof ShowType];

/**
 * Gives a new array in the group's order and leaves the group as it is. The parameter reads
 * enabled even when all are shown, so an observer that calls this follows that field of each
 * entry, where it is observable.
 */
export const entriesShown = ({ color }: SpecGroup, showType: ShowType) =>
  color.filter(({ enabled }) => {
    if (showType === ShowType.all) return true;
    // For stopped the right side is false, so an entry with enabled false passes and one with true
    // doesn't; for inUse it is the other way round.
    return enabled === (showType === ShowType.inUse);
  });

/**
 * Each optional callback brings its own control; left out, the control isn't drawn, or in the case
 * of onItemClick the chips are drawn but disabled.
 */
interface Props {
  item: SpecGroup;
  showType: ShowType;
  /** Entries that aren't chosen here have no such state. */
  isSelected?: (entry: SpecEntry) => boolean;
  onItemClick?: (entry: SpecEntry) => void;
  /**
   * Gets the codeValue of the group, which a new entry needs as its parent, and not the group
   * itself.
   */
  onAddClick?: (parentCode: number) => void;
  onGroupEdit?: (group: SpecGroup) => void;
  /**
   * Only sets the text and the checked state of the link; the link itself appears with
   * onAllSelectClick. The caller works it out, as the cell doesn't count its chosen entries.
   */
  isAllSelected?: boolean;
  onAllSelectClick?: (group: SpecGroup) => void;
  /** Stands at the right of the title, in place of the buttons. */
  accessory?: ReactNode;
}

/** A group of colours or sizes with its entries. */
export const ColorSizeGroupCell = observer(function ColorSizeGroupCell(props: Props) {
  // The accessory replaces the buttons unless it is null or undefined. A false from a condition
  // counts as given: it draws nothing and still hides the edit and select-all buttons.
  const { item, showType, isSelected, onItemClick, onAddClick, onGroupEdit, accessory } = props;
  const { isAllSelected, onAllSelectClick } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // isSelected is asked for each entry during this render, so observable choices it reads make the
  // cell draw again. Without onItemClick the chip gets undefined instead of an empty function, and
  // that is how it knows to be disabled.
  return (
    <View style={styles.cell}>
      <View style={styles.titleRow}>
        <Text style={styles.title} numberOfLines={1}>
          {item.group}
          {item.enabled ? null : <Text style={styles.note}>{` (${t('noUse')})`}</Text>}
        </Text>
        {accessory ?? (
          <View style={styles.buttons}>
            {onGroupEdit ? (
              <Touchable
                hitSlop={10}
                accessibilityRole="button"
                accessibilityLabel={`${t('edit')} ${item.group}`}
                onPress={() => onGroupEdit(item)}
              >
                <IconFont name="ui_edit" size={18} color={colors.qk_secondaryInfoColor} />
              </Touchable>
            ) : null}
            {onAllSelectClick ? (
              <Touchable
                hitSlop={10}
                accessibilityRole="checkbox"
                accessibilityLabel={`${t('selectAll')} ${item.group}`}
                aria-checked={isAllSelected}
                onPress={() => onAllSelectClick(item)}
              >
                <Text style={styles.link}>{t(isAllSelected ? 'unselectAll' : 'selectAll')}</Text>
              </Touchable>
            ) : null}
          </View>
        )}
      </View>
      <View style={styles.chips}>
        {entriesShown(item, showType).map((entry) => (
          <SpecChip
            key={entry.key}
            entry={entry}
            isSelected={isSelected?.(entry)}
            onPress={onItemClick && (() => onItemClick(entry))}
          />
        ))}
        {onAddClick ? (
          <TouchableOpacity
            style={[styles.chip, styles.add]}
            accessibilityRole="button"
            accessibilityLabel={`${t('add')} ${item.group}`}
            onPress={() => onAddClick(item.codeValue)}
          >
            <IconFont name="jia" size={12} color={colors.qk_primaryColor} />
          </TouchableOpacity>
        ) : null}
      </View>
    </View>
  );
});

/**
 * Only the name and the state of use are needed, so a chip can also show something that isn't a
 * full entry.
 */
interface ChipProps {
  entry: Pick<SpecEntry, 'codeName' | 'enabled'>;
  /**
   * Undefined and false differ: undefined makes the chip a plain button for screen readers, false
   * an unchecked checkbox.
   */
  isSelected?: boolean;
  onPress?: () => void;
}

/**
 * Later styles win, so a chosen entry that is stopped keeps its red border and is faded as well.
 */
export function SpecChip({ entry, isSelected, onPress }: ChipProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={[styles.chip, isSelected && styles.chosen, !entry.enabled && styles.stopped]}
      disabled={!onPress}
      accessibilityRole={isSelected === undefined ? 'button' : 'checkbox'}
      aria-checked={isSelected}
      onPress={onPress}
    >
      <Text style={[styles.chipText, isSelected && styles.chosenText]} numberOfLines={1}>
        {entry.codeName}
      </Text>
    </TouchableOpacity>
  );
}

interface RecordProps<Entry> {
  /**
   * The codeValue serves as the key of each chip, so no two items may share one.
   */
  items: Entry[];
  /**
   * Gets the very object from items, with all fields of the caller's own type.
   */
  removeItem: (entry: Entry) => void;
}

/**
 * What is chosen so far, to be let go by a tap. Below the list, on one line that is there before anything is chosen:
 * nothing moves below a finger.
 */
export function ColorSizeSelectedRecordItem<Entry extends { codeValue: number; codeName: string }>({
  items,
  removeItem,
}: RecordProps<Entry>) {
  // The count in the title is the length of items: three chosen entries give (3), and none gives
  // (0) above an empty line.
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.cell}>
      <View style={styles.titleRow}>
        <Text style={styles.title}>{`${t('alreadySel')} (${items.length})`}</Text>
      </View>
      <ScrollView horizontal contentContainerStyle={styles.line}>
        {items.map((entry) => (
          <TouchableOpacity
            key={entry.codeValue}
            style={[styles.chip, styles.chosen, styles.removable]}
            accessibilityRole="button"
            accessibilityLabel={`${t('delete')} ${entry.codeName}`}
            onPress={() => removeItem(entry)}
          >
            <Text style={[styles.chipText, styles.chosenText]} numberOfLines={1}>
              {entry.codeName}
            </Text>
            <IconFont name="ic_close" size={10} color={colors.qk_redColor} />
          </TouchableOpacity>
        ))}
      </ScrollView>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  // Used for the chip, for its round ends and for the line of chosen entries. With a scale of 1.2
  // a chip is 36 high with a radius of 18, and the line stays at least 36 high while it is empty.
  const chipHeight = 30 * ScreenScale.heightScale();
  // A plain chip already has a transparent border of 1, so choosing it only changes colours and
  // its size stays the same.
  return StyleSheet.create({
    cell: {
      paddingHorizontal: 16,
      paddingBottom: 14,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    titleRow: {
      minHeight: 36 * ScreenScale.heightScale(),
      paddingVertical: 6,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 12,
    },
    title: { ...texts(theme).value, flexShrink: 1, fontWeight: '500' },
    note: texts(theme).note,
    buttons: { flexDirection: 'row', alignItems: 'center', gap: 20 },
    link: texts(theme).link,
    chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
    line: { gap: 10, minHeight: chipHeight },
    chip: {
      minWidth: 80,
      maxWidth: '100%',
      height: chipHeight,
      paddingHorizontal: 14,
      borderRadius: chipHeight / 2,
      borderWidth: 1,
      borderColor: 'transparent',
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_primarySeparatorColor,
    },
    chipText: { ...texts(theme).body, color: colors.qk_primaryInfoColor },
    chosen: {
      borderColor: colors.qk_redColor,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    chosenText: { color: colors.qk_redColor },
    stopped: { opacity: 0.45 },
    removable: { flexDirection: 'row', gap: 6 },
    add: {
      borderStyle: 'dashed',
      borderColor: colors.qk_secondaryButtonBorderColor,
      backgroundColor: 'transparent',
    },
  });
}

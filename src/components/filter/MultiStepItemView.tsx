import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { ConfirmButton } from '../form/ConfirmButton';
import { Touchable } from '../form/Touchable';
import { IconFont } from '../icons/IconFont';
import { Tick } from '../icons/Tick';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import type { FilterBarModel, StepOption } from './FilterBarModel';
import { toggleStepOption } from './toggleStepOption';

interface Props {
  filterItem: FilterBarModel;
  supportMultiSelect?: boolean;
  maxHeight?: number;
  onConfirm: () => void;
  /** While it gives false, taps do nothing. */
  isCurrentInteraction?: () => boolean;
}

/** Options in sections that open, each with options of its own. */
export const MultiStepItemView = observer(function MultiStepItemView(props: Props) {
  const {
    filterItem,
    supportMultiSelect,
    maxHeight = 500,
    onConfirm,
    isCurrentInteraction,
  } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const sections = filterItem.multiStepDataSource ?? [];
  const [openKeys, setOpenKeys] = useState<string[]>([]);
  const [ticked, setTicked] = useState(() => tickedOptions(filterItem));
  const isCurrent = () => isCurrentInteraction?.() !== false;
  const tickedKeys = new Set(ticked.map((option) => String(option.key)));
  const isTicked = (option: StepOption) => tickedKeys.has(String(option.key));

  function toggleSection(key: string) {
    if (!isCurrent()) return;
    setOpenKeys(openKeys.includes(key) ? openKeys.filter((k) => k !== key) : [...openKeys, key]);
  }

  function write(key: string, title: string) {
    runInAction(() => {
      filterItem.currentSelectedKey = key;
      filterItem.displayName = title;
    });
    onConfirm();
  }

  function choose(option: StepOption) {
    if (!isCurrent()) return;
    if (supportMultiSelect) setTicked(toggleStepOption(sections, ticked, option));
    else write(String(option.key), option.title);
  }

  const all = sections.find(({ parent }) => String(parent.key) === '-1')?.parent;
  const chosen = ticked.length || !all ? ticked : [all];

  function confirm() {
    if (!isCurrent()) return;
    write(chosen.map(({ key }) => key).join(','), chosen.map(({ title }) => title).join(','));
  }

  return (
    <View style={[styles.panel, { maxHeight }]}>
      <ScrollView>
        {sections.map(({ parent, data }) => {
          const sectionKey = String(parent.key);
          const isOpen = data.length > 0 && openKeys.includes(sectionKey);
          return (
            <View key={sectionKey}>
              <View style={styles.header}>
                <TouchableOpacity
                  style={styles.section}
                  accessibilityRole="button"
                  aria-expanded={isOpen}
                  onPress={() => (data.length ? toggleSection(sectionKey) : choose(parent))}
                >
                  {data.length ? (
                    <IconFont
                      name={isOpen ? 'ic_arrow_10_down2' : 'zhediezujian-weizhankai'}
                      size={12}
                      color="#999999"
                      style={styles.arrow}
                    />
                  ) : null}
                  <Text style={styles.headerText}>{parent.title}</Text>
                </TouchableOpacity>
                <TickBox option={parent} isTicked={isTicked(parent)} onPress={choose} />
              </View>
              {isOpen
                ? data.map((option) => (
                    <View key={option.key}>
                      <OptionRow option={option} isTicked={isTicked(option)} onPress={choose} />
                      {option.subData?.map((sub) => (
                        <OptionRow
                          key={sub.key}
                          option={sub}
                          isDeeper
                          isTicked={isTicked(sub)}
                          onPress={choose}
                        />
                      ))}
                    </View>
                  ))
                : null}
            </View>
          );
        })}
      </ScrollView>
      {supportMultiSelect ? (
        <View style={styles.footer}>
          <TouchableOpacity
            style={styles.reset}
            accessibilityRole="button"
            onPress={() => isCurrent() && setTicked([])}
          >
            <Text style={styles.resetText}>{t('reset')}</Text>
          </TouchableOpacity>
          <ConfirmButton
            style={styles.confirm}
            text={t('confirm')}
            disabled={!chosen.length}
            onClick={confirm}
          />
        </View>
      ) : null}
    </View>
  );
});

interface OptionProps {
  option: StepOption;
  isTicked: boolean;
  isDeeper?: boolean;
  onPress: (option: StepOption) => void;
}

function TickBox({ option, isTicked, onPress }: OptionProps) {
  return (
    <Touchable
      hitSlop={10}
      accessibilityRole="checkbox"
      accessibilityLabel={option.title}
      aria-checked={isTicked}
      onPress={() => onPress(option)}
    >
      <Tick isOn={isTicked} />
    </Touchable>
  );
}

function OptionRow({ option, isTicked, isDeeper, onPress }: OptionProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={[styles.option, isDeeper && styles.deeper]}
      accessibilityRole="checkbox"
      aria-checked={isTicked}
      onPress={() => onPress(option)}
    >
      <Text style={[styles.optionText, isTicked && styles.chosen]}>{option.title}</Text>
      {isTicked ? <Tick isOn size={16} /> : null}
    </TouchableOpacity>
  );
}

function tickedOptions({ currentSelectedKey, multiStepDataSource = [] }: FilterBarModel) {
  const keys = new Set(String(currentSelectedKey ?? '').split(','));
  const all = multiStepDataSource.flatMap(({ parent, data }) => [
    parent,
    ...data.flatMap((option) => [option, ...(option.subData ?? [])]),
  ]);
  return all.filter((option) => keys.has(String(option.key)));
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    panel: { backgroundColor: colors.qk_secondaryBackgroundColor },
    header: {
      height: 49,
      borderTopWidth: 5,
      borderTopColor: colors.qk_primaryBackgroundColor,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 20,
    },
    section: { flex: 1, alignSelf: 'stretch', flexDirection: 'row', alignItems: 'center' },
    arrow: { marginRight: 8 },
    headerText: { ...text.note, flex: 1, color: colors.qk_primaryInfoColor },
    option: {
      height: 44,
      marginLeft: 40,
      paddingRight: 20,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    deeper: { marginLeft: 60 },
    optionText: { ...text.note, color: colors.qk_secondaryInfoColor },
    chosen: { color: colors.qk_primaryColor },
    footer: {
      flexDirection: 'row',
      gap: 16,
      paddingHorizontal: 16,
      paddingVertical: 8,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    reset: {
      flex: 1,
      height: 44,
      borderRadius: 22,
      borderWidth: 1,
      borderColor: colors.qk_secondaryButtonBorderColor,
      alignItems: 'center',
      justifyContent: 'center',
    },
    resetText: text.body,
    confirm: { flex: 2 },
  });
}

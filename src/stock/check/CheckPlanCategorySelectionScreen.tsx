import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { Tick } from '../../components/icons/Tick';
import { PagedList } from '../../components/list/PagedList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { type ScopeKind, scopeLists } from './CheckPlanEditorStore';
import { type ScopeEntry, ScopeEntryStore } from './ScopeEntryStore';

interface Params {
  type: ScopeKind;
  chosen: Map<string, string>;
  /** Hears of every tick. */
  itemSelectedHandler: (chosen: Map<string, string>) => void;
}

/** Ticks the classes, brands, suppliers or seasons that a plan takes in. */
export const CheckPlanCategorySelectionScreen = observer(function CheckPlanCategorySelectionScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { type, chosen, itemSelectedHandler } = route.params;
  const [store] = useState(() => new ScopeEntryStore(type, chosen));
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(scopeLists[type].title)}
        enableBackToHome="ask"
      />
      <DuoContentSafeAreaView>
        <PagedList
          store={store}
          ItemSeparatorComponent={undefined}
          renderItem={({ item }) => (
            <EntryRow
              store={store}
              entry={item}
              onPress={() => {
                store.toggle(item);
                itemSelectedHandler(new Map(store.chosen));
              }}
            />
          )}
        />
        <FormFooter text={t('confirm')} onPress={navigation.goBack} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface RowProps {
  store: ScopeEntryStore;
  entry: ScopeEntry;
  onPress: () => void;
}

const EntryRow = observer(function EntryRow({ store, entry, onPress }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const isChosen = store.chosen.has(entry.id);
  return (
    <TouchableOpacity
      style={[styles.row, { paddingLeft: 16 + entry.depth * 20 }]}
      accessibilityRole="checkbox"
      aria-checked={isChosen}
      onPress={onPress}
    >
      <Text style={styles.name} numberOfLines={1}>
        {entry.name}
      </Text>
      <Tick isOn={isChosen} />
    </TouchableOpacity>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 50,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingRight: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: { ...text.name, flex: 1 },
  });
}

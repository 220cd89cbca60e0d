import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { IncomeExpensesStore } from './IncomeExpensesStore';

interface Props {
  store: IncomeExpensesStore;
  onChosen: () => void;
}

/** All bills, those of a kind, or those of one category. */
export const CategoryOptions = observer(function CategoryOptions({ store, onChosen }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { category, inExpType: chosenKind } = store;
  return (
    <ScrollView style={styles.list}>
      {store.inExpTypeData.map(({ inExpType, title, isExpand, data }) => (
        <View key={inExpType}>
          <View style={styles.row}>
            {inExpType ? (
              <Touchable
                hitSlop={12}
                accessibilityRole="button"
                accessibilityLabel={title}
                aria-expanded={isExpand}
                onPress={() => store.toggleKind(inExpType)}
              >
                <IconFont
                  name={isExpand ? 'ic_arrow_10_down2' : 'zhediezujian-weizhankai'}
                  size={12}
                  color={colors.qk_tertiaryInfoColor}
                />
              </Touchable>
            ) : null}
            <Touchable
              style={styles.title}
              accessibilityRole="button"
              aria-selected={!category && chosenKind === inExpType}
              aria-pressed={!category && chosenKind === inExpType}
              onPress={() => {
                store.chooseKind(inExpType);
                onChosen();
              }}
            >
              <Text style={[styles.text, !category && chosenKind === inExpType && styles.chosen]}>
                {title}
              </Text>
            </Touchable>
          </View>
          {data.map((entry) => (
            <Touchable
              key={entry.id}
              style={[styles.row, styles.entry]}
              accessibilityRole="button"
              aria-selected={category?.id === entry.id}
              aria-pressed={category?.id === entry.id}
              onPress={() => {
                store.chooseCategory(inExpType, entry);
                onChosen();
              }}
            >
              <IconFont
                name="shuxingzijiediantreeChild"
                size={12}
                color={colors.qk_tertiaryInfoColor}
              />
              <Text style={[styles.text, category?.id === entry.id && styles.chosen]}>
                {entry.codeName}
              </Text>
            </Touchable>
          ))}
        </View>
      ))}
    </ScrollView>
  );
});

export const AccountOptions = observer(function AccountOptions({ store, onChosen }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <ScrollView style={styles.list}>
      {[undefined, ...store.offeredAccounts].map((account) => (
        <Touchable
          key={account?.id ?? 0}
          style={styles.row}
          accessibilityRole="button"
          aria-selected={store.accountItem?.id === account?.id}
          aria-pressed={store.accountItem?.id === account?.id}
          onPress={() => {
            store.chooseAccount(account);
            onChosen();
          }}
        >
          <Text style={[styles.text, store.accountItem?.id === account?.id && styles.chosen]}>
            {account?.name ?? t('allAccounts')}
          </Text>
        </Touchable>
      ))}
    </ScrollView>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    list: { flex: 1, backgroundColor: colors.qk_secondaryBackgroundColor },
    row: {
      minHeight: 46,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingHorizontal: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
    },
    title: { flex: 1, minHeight: 46, justifyContent: 'center' },
    entry: { paddingLeft: 38 },
    text: text.value,
    chosen: { color: colors.qk_primaryColor },
  });
}

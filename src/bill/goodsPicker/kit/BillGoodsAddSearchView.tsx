import { StyleSheet, View } from 'react-native';
import { SearchView } from '../../../components/filter/SearchView';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { t } from '../../../core/texts/i18n';
import { useReopenedSearch } from '../useReopenedSearch';

interface Props {
  placeholder?: string;
  onSearchTokenChange: (text: string) => void;
}

/** The search field in the header of the goods list. */
export function BillGoodsAddSearchView(props: Props) {
  const { placeholder = t('inputCodeNameRemark'), onSearchTokenChange } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.place}>
      <SearchView
        style={styles.field}
        contentContainerStyle={styles.content}
        hint={placeholder}
        inputRef={useReopenedSearch()}
        onTextChange={onSearchTokenChange}
      />
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    place: { flex: 1, marginHorizontal: 12 },
    field: {
      height: 34,
      borderRadius: 17,
      paddingHorizontal: 0,
      paddingVertical: 0,
      backgroundColor: colors.qk_quaternaryBackgroundColor,
    },
    content: { height: 34, borderRadius: 17 },
  });
}

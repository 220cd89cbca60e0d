import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import type { ListBaseStore } from '../../components/list/ListBaseStore';
import { PagedList } from '../../components/list/PagedList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';

interface Props<Row> {
  title: string;
  store: ListBaseStore<Row>;
  emptyText: string;
  addText: string;
  /** Unset for who may only read. */
  onAdd?: () => void;
  renderItem: (info: { item: Row }) => ReactElement;
}

const NoLine = () => null;

/** The cards of what is kept beside a customer's record, and a button for another one. */
export function CareListPage<Row>(props: Props<Row>) {
  const { title, store, emptyText, addText, onAdd, renderItem } = props;
  const styles = withPropsStyles(useTheme(), getStyles);

  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={title} />
      <DuoContentSafeAreaView style={styles.page}>
        <View style={styles.page}>
          <PagedList
            store={store}
            estimatedItemSize={120}
            emptyText={emptyText}
            ItemSeparatorComponent={NoLine}
            renderItem={renderItem}
          />
        </View>
        {onAdd ? <FormFooter text={addText} onClick={onAdd} /> : null}
      </DuoContentSafeAreaView>
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}

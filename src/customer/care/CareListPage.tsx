import type { ReactElement } from 'react';
import { FormFooter } from '../../components/form/FormFooter';
import type { ListBaseStore } from '../../components/list/ListBaseStore';
import { PagedList } from '../../components/list/PagedList';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';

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

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={title} />
      <DuoContentSafeAreaView>
        <PagedList
          store={store}
          estimatedItemSize={120}
          emptyText={emptyText}
          ItemSeparatorComponent={NoLine}
          renderItem={renderItem}
        />
        {onAdd ? <FormFooter text={addText} onClick={onAdd} /> : null}
      </DuoContentSafeAreaView>
    </Page>
  );
}

import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect } from 'react';
import { FormFooter } from '../../components/form/FormFooter';
import { UseGuideView } from '../../components/guide/UseGuideView';
import { PagedList } from '../../components/list/PagedList';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ReadingTask } from './AiTicketApi';
import type { ReadingTaskStore } from './ReadingTaskStore';
import { RecordItemCell } from './RecordItemCell';

const RENEWAL_MS = 10_000;

interface Props {
  store: ReadingTaskStore;
  title: string;
  header?: ReactNode;
  /** A further page, from the header. */
  more?: { title: string; onPress: () => void };
  addTitle: string;
  onAdd: () => void;
  actionOf: (task: ReadingTask) => string | undefined;
  onAction: (task: ReadingTask) => void;
}

/** What was photographed to be read, the newest first, with a button for more. */
export const ReadingTaskPage = observer(function ReadingTaskPage(props: Props) {
  const { store, title, header, more, addTitle, onAdd, actionOf, onAction } = props;

  useEffect(() => {
    const renew = () => store.reload().catch(() => undefined);
    EventBus.on(EventTypes.AI_STORAGE_SUCCESS, renew);
    // Not every server tells when it has read something.
    const timer = setInterval(() => store.isReading && renew(), RENEWAL_MS);
    return () => {
      EventBus.off(EventTypes.AI_STORAGE_SUCCESS, renew);
      clearInterval(timer);
    };
  }, [store]);

  async function remove(task: ReadingTask) {
    const message = `${t('Make sure to delete the item')}?`;
    const isSure = await asyncConfirmAlert({ message, showCancelBtn: true });
    if (isSure) store.remove(task).catch(showError);
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={title}
        navigationRightItem={more?.title}
        onRightClickHandler={more?.onPress}
      />
      <DuoContentSafeAreaView>
        {header}
        <UseGuideView
          title={t('swipe_left_to_delete_task')}
          storageKey="swipe-left-to-delete-ai-storage-task"
          rowCount={store.dataSource.length}
        />
        <PagedList
          store={store}
          emptyText={t('scanNoTasks')}
          renderItem={({ item }) => (
            <RecordItemCell
              task={item}
              action={actionOf(item)}
              onAction={() => onAction(item)}
              onDelete={() => remove(item)}
            />
          )}
        />
        <FormFooter title={addTitle} onPress={onAdd} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

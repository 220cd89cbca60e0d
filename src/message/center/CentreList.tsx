/*
 * Shows the rows of a CentreListStore and keeps them fresh: a changed unread count or a finished
 * task makes the store renew. Scroll offsets go to a WayBack, whose answer shows the button to the
 * top for a short time. A list that isn't shown stays mounted, so it keeps its rows and goes on
 * renewing.
 */
import { reaction } from 'mobx';
import { type ReactElement, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { BackToTop } from '../../components/list/BackToTop';
import { PagedList } from '../../components/list/PagedList';
import { stores } from '../../core/stores';
import { KZMessageType } from '../KZMessageType';
import { pushMessageCenter } from '../pushMessageCenter';
import type { CentreListStore } from './CentreListStore';
import { ROW_HEIGHT } from './CentreRow';
import { WayBack } from './WayBack';

interface Props<Row extends { id: number }> {
  store: CentreListStore<Row>;
  emptyText: string;
  /** Others stay as they were left. */
  isShown: boolean;
  renderItem: (info: { item: Row }) => ReactElement;
}

/** Nobody who goes on reading wants the button for longer. */
const SHOWN_MS = 3000;

/**
 * Works only while rows are equally high with nothing between them: row 10 begins at 940. That is
 * why the list below gets no separator.
 */
const layoutOf = (_rows: unknown, index: number) => ({
  length: ROW_HEIGHT,
  offset: ROW_HEIGHT * index,
  index,
});

/** One tab of the message centre, with a way back to the top for who turns round far below. */
export function CentreList<Row extends { id: number }>(props: Props<Row>) {
  const { isShown, ...listProps } = props;
  const { store } = props;
  const list = useRef<{ scrollToOffset(to: { offset: number }): void }>(null);
  // Held in state because it remembers the turning point from one scroll event to the next.
  const [way] = useState(() => new WayBack());
  const [isWanted, setIsWanted] = useState(false);

  // Something has come, or was read on another device.
  useEffect(() => {
    const renew = () => {
      // A failed renewal is passed over in silence; the rows already there stay.
      store.renew().catch(() => undefined);
    };
    const stop = reaction(() => stores.messageCenterStore.unreadMessageCount, renew);
    const handle = pushMessageCenter.addObserver(renew, KZMessageType.KZMessageAsyncTaskFinish);
    return () => {
      stop();
      pushMessageCenter.removeObserver(handle);
    };
  }, [store]);

  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Without this the timer could still set state after the list is gone.
  useEffect(() => () => clearTimeout(timer.current), []);
  function scrollTo(y: number) {
    clearTimeout(timer.current);
    // Each scroll event starts the time anew, so the button goes 3 seconds after the last one.
    // Further scrolling brings it back as long as the WayBack still says yes.
    const isBackWanted = way.scrollTo(y);
    setIsWanted(isBackWanted);
    if (isBackWanted) timer.current = setTimeout(() => setIsWanted(false), SHOWN_MS);
  }

  return (
    <View style={isShown ? styles.page : styles.hidden}>
      <PagedList
        {...listProps}
        listRef={list}
        estimatedItemSize={ROW_HEIGHT}
        getItemLayout={layoutOf}
        ItemSeparatorComponent={null}
        onScrollFunc={({ contentOffset }) => isShown && scrollTo(contentOffset.y)}
      />
      {isWanted ? (
        <BackToTop
          outerStyle={styles.top}
          onPress={() => list.current?.scrollToOffset({ offset: 0 })}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  hidden: { display: 'none' },
  top: { position: 'absolute', right: 30, bottom: 60 },
});

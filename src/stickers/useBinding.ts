import { useEffect, useState } from 'react';
import { ownedNavigation } from '../duo/ownedNavigation';
import type { ScreenProps } from '../navigation/ScreenProps';
import { PasterBindStore } from './PasterBindStore';
import { StickerSvc } from './StickerSvc';
import type { StickerOperations } from './stickerOperations';

interface Failure {
  of: 'shops' | 'binding';
  message: string;
}

/** What both pages do on which a new sticker is bound. */
export function useBinding(
  { navigation, route }: ScreenProps<{ code: string }>,
  {
    operations = StickerSvc,
    withLoading,
    onBound,
  }: {
    operations?: StickerOperations;
    withLoading<Result>(work: () => Promise<Result>): Promise<Result>;
    /** Isn't called when the user has left the page meanwhile. */
    onBound: (code: string) => void;
  },
) {
  const { code } = route.params;
  const [store] = useState(() => new PasterBindStore(code, operations));
  const [failure, setFailure] = useState<Failure>();

  async function attempt(of: Failure['of'], work: () => Promise<unknown>) {
    setFailure(undefined);
    try {
      await withLoading(work);
      return true;
    } catch (error) {
      setFailure({ of, message: (error as Error).message });
      return false;
    }
  }

  const load = () => attempt('shops', store.load);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the page opens
  useEffect(() => {
    load();
  }, []);

  async function bind() {
    const owned = ownedNavigation(navigation);
    if ((await attempt('binding', store.bind)) && owned.isCurrent()) onBound(code);
  }

  const chooseShop = () =>
    navigation.navigate('TouchStickerShopSelection', {
      shops: store.shops,
      selected: store.shop,
      onConfirm: store.chooseShop,
    });
  const chooseSticker = () =>
    navigation.navigate('TouchStickerSelection', {
      selected: store.copied,
      onConfirm: store.copy,
    });
  const retry = () => (failure?.of === 'shops' ? load() : bind());

  return { store, failure, bind, retry, chooseShop, chooseSticker };
}

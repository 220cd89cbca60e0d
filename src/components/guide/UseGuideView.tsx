import { useEffect, useState } from 'react';
import { AppStorage } from '../../core/AppStorage';
import { GuideBanner } from './GuideBanner';

interface Props {
  title: string;
  /** Where it is kept that the user has read this; otherwise under the title. */
  storageKey?: string;
  /** Leaves the advice standing. */
  hideIKnow?: boolean;
  /** So many rows it is about: above an empty list nobody can follow it. */
  rowCount?: number;
}

/** Advice that goes for good once the user has read it. */
export function UseGuideView({ title, storageKey = title, hideIKnow, rowCount }: Props) {
  const [isShown, setIsShown] = useState(false);
  const key = `guide-${storageKey}`;

  useEffect(() => {
    AppStorage.load({ key }).catch(() => setIsShown(true));
  }, [key]);

  function hide() {
    setIsShown(false);
    AppStorage.save({ key, data: true }).catch(() => undefined);
  }

  if (!isShown || rowCount === 0) return null;
  return <GuideBanner title={title} onRead={hideIKnow ? undefined : hide} />;
}

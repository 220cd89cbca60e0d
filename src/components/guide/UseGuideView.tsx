import { useEffect, useState } from 'react';
import { AppStorage } from '../../core/AppStorage';
import { GuideBanner } from './GuideBanner';

interface Props {
  title: string;
  /** Where it is kept that the user has read this; otherwise under the title. */
  storageKey?: string;
  /** Leaves the advice standing. */
  hideIKnow?: boolean;
}

/** Advice that goes for good once the user has read it. */
export function UseGuideView({ title, storageKey = title, hideIKnow }: Props) {
  const [isShown, setIsShown] = useState(false);
  const key = `guide-${storageKey}`;

  useEffect(() => {
    AppStorage.load({ key }).catch(() => setIsShown(true));
  }, [key]);

  function hide() {
    setIsShown(false);
    AppStorage.save({ key, data: true }).catch(() => undefined);
  }

  return isShown ? <GuideBanner title={title} onRead={hideIKnow ? undefined : hide} /> : null;
}

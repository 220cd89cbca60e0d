import { type ReactNode, useEffect, useState } from 'react';
import { showError } from '../components/popup/showError';

interface Props {
  /** Says whether the content has no place here. */
  asyncHidFc: () => Promise<boolean>;
  children: ReactNode;
}

/** Shows its content until it turns out that there is no use for it. */
export function AsyncHideWrapView({ asyncHidFc, children }: Props) {
  const [isHidden, setIsHidden] = useState(false);
  useEffect(() => {
    let isCurrent = true;
    const follow = (hides: boolean) => isCurrent && setIsHidden(hides);
    asyncHidFc().then(follow, (error) => isCurrent && showError(error));
    return () => {
      isCurrent = false;
    };
  }, [asyncHidFc]);
  return isHidden ? null : children;
}

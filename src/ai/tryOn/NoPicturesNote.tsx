import { useEffect, useState } from 'react';
import { GuideBanner } from '../../components/guide/GuideBanner';
import { t } from '../../core/i18n';
import { loadInBackground } from '../../core/loadAgain';
import { AiTryOnApi } from './AiTryOnApi';

/** Says to the shop, before its customers find out, that nobody makes the pictures. */
export function NoPicturesNote() {
  const [isMissing, setMissing] = useState(false);

  useEffect(() => {
    let isOpen = true;
    loadInBackground(async () => {
      const { data } = await AiTryOnApi.fetchConfig();
      if (isOpen) setMissing(data.serviceFlag === 0);
    });
    return () => {
      isOpen = false;
    };
  }, []);

  return isMissing ? <GuideBanner title={t('aiTryOnNoPictures')} /> : null;
}

import { useEffect, useState } from 'react';
import { GuideBanner } from '../../components/guide/GuideBanner';
import { t } from '../../core/i18n';
import { loadInBackground } from '../../core/loadAgain';
import { AiTryOnApi, type TryOnConfig } from './AiTryOnApi';

/** Says to the shop, before its customers find out, that nobody makes the pictures. */
export function NoPicturesNote({ config: known }: { config?: TryOnConfig }) {
  const [config, setConfig] = useState(known);

  useEffect(() => {
    if (known) return;
    let isOpen = true;
    loadInBackground(async () => {
      const { data } = await AiTryOnApi.fetchConfig();
      if (isOpen) setConfig(data);
    });
    return () => {
      isOpen = false;
    };
  }, [known]);

  return config?.serviceFlag === 0 ? <GuideBanner title={t('aiTryOnNoPictures')} /> : null;
}

/*
 * Looks a model up in the JSON list of the common store, which is parsed anew with each call.
 */
import { stores } from '../../core/stores';
import type { NetConfigModelEntry } from './netConfigTypes';

type ModelAnswer = { supported: true; entry: NetConfigModelEntry } | { supported: false };

function knownModels(): Partial<NetConfigModelEntry>[] {
  try {
    const models = JSON.parse(stores.commonStore.cloudDeviceNetConfigModelsRaw || '[]');
    return Array.isArray(models) ? models : [];
  } catch {
    // Unreadable text counts as an empty list, so every model is then unsupported instead of the
    // set-up crashing.
    return [];
  }
}

/** Whether a model can be set up from here, and what it takes. */
export function resolveModel(model: string): ModelAnswer {
  const {
    kind,
    hotspot = '',
    password = '',
    only24G,
    secretId,
    secretKey,
  } = knownModels().find((known) => known?.model === model) ?? {};
  // A printer without a hotspot name is refused, as the phone couldn't join it; a scanner reads a
  // code instead.
  const isKnown = kind === 'scanner' || (kind === 'printer' && hotspot);
  if (!isKnown) return { supported: false };
  return {
    supported: true,
    entry: { model, kind, hotspot, password, only24G: Boolean(only24G), secretId, secretKey },
  };
}

import { configure } from 'mobx';
import { setupLogger } from '../core/usage/AppLogger';
import '../platform/measuring';
import '../platform/spaceKey';

// Imported before everything else, so that whatever loads next may log and is watched.
setupLogger();
configure({ enforceActions: 'observed' });

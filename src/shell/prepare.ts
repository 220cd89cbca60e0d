import { configure } from 'mobx';
import { setupLogger } from '../core/AppLogger';
import '../platform/measuring';

// Imported before everything else, so that whatever loads next may log and is watched.
setupLogger();
configure({ enforceActions: 'observed' });

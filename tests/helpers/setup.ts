import * as standin from '../../standins/electron/electron.ts';
import { answerRequire } from '../../standins/electron/require.ts';

answerRequire(standin);

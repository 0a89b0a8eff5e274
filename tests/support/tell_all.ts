/*
 * Turns on `tellsAll` of the shared log service once imported.
 */
import { LogService } from '@/core/utils/log_service';

LogService.instance.tellsAll = true;

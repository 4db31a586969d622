import type { Platform } from '../../platform'
import { campaignTypes } from '../../records/campaigns'

/** What merchants promote: new campaigns, and those that they run. */
export default function creation(platform: Platform) {
  platform.on('activity/common/activity_type_list', () =>
    Object.entries(campaignTypes).map(([id, name]) => ({
      activityTypeId: Number(id),
      activityTypeName: name,
    })),
  )
}

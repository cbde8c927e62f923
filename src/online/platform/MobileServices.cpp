/*
 * Passes questions about the cloud on to the Google Play classes, so that callers don't have to
 * include those themselves.
 */
#include "online/platform/MobileServices.h"

#include "online/platform/GooglePlayServicesCloudSave.h"
#include "online/platform/GooglePlayServicesManager.h"

bool MobileServices::IsCloudSaveAvailable() {
    return GooglePlayServicesManager::SignedIn();
}

bool MobileServices::ShouldLoadFromCloud(const std::string& filename, int64_t lastModifiedDateTimeLocalFile) {
    return GooglePlayServicesCloudSave::ShouldLoadFromCloud(filename, lastModifiedDateTimeLocalFile);
}

#pragma once

// Features that the cloud can switch. It switches none yet.
class FeaturesManager {};

// Objects of which there is one at most, made when somebody first asks for it.
#pragma once

#include <memory>

template <class T>
class CSingleton {
public:
    static T& GetInstance() {
        if (!s_pInstance) s_pInstance = std::make_unique<T>();
        return *s_pInstance;
    }
    static void DeleteInstance() { s_pInstance.reset(); }  ///< harmless when there is none

private:
    static inline std::unique_ptr<T> s_pInstance;
};
